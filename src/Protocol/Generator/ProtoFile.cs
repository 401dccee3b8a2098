/*
 * Cuts a .proto text into tokens with a regular expression and parses them by recursive descent,
 * all within the constructor. The Read methods consume tokens through Take, TryTake and Expect,
 * which share the cursor _next, so the order of these calls is the grammar. The first mistake ends
 * the parse with a Fault placed at the token taken last. Once the constructor returns, the
 * messages and enumerations are complete.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis.Text;

namespace Protocol.Generator;

/// <summary>The part of the .proto language that the message files use, read into memory.</summary>
internal sealed class ProtoFile
{
    internal sealed class Field
    {
        public bool Repeated;
        public bool Packed;
        public bool KeepEmpty;
        public string Type = "";
        public string Name = "";
        public int Number;
        /// <summary>
        /// 0 means no default, so an explicit default of 0 is the same as none.
        /// </summary>
        public uint Default;
        public Place Place;
    }

    internal sealed class Message
    {
        public string Name = "";
        public Place Place;
        public readonly List<Field> Fields = new();

        /// <summary>Category and number are the defaults of byCmd and byParam. A record has none.</summary>
        public uint Category => Fields.Find(f => f.Name == "byCmd")?.Default ?? 0;
        public uint Number => Fields.Find(f => f.Name == "byParam")?.Default ?? 0;
        public bool IsCommand => Category != 0;
    }

    internal sealed class Enumeration
    {
        public string Name = "";
        public readonly List<(string Name, int Value)> Constants = new();
    }

    /// <summary>The one comment that is not skipped. It marks a packed list that is written even when it is empty.</summary>
    private const string KeepEmpty = "// keep-empty";

    /// <summary>
    /// The order of the alternatives matters: a comment must match before its slashes match as
    /// single characters. "[default = 5]" gives the five tokens [, default, =, 5 and ].
    /// </summary>
    private static readonly Regex TokenPattern = new(@"//[^\n]*|""[^""\n]*""|[\w.]+|-\d+|[^\s]");

    public string Namespace = "ProtoCmd";
    public readonly List<Message> Messages = new();
    public readonly List<Enumeration> Enumerations = new();

    private readonly string _path;
    private readonly SourceText _text;
    private readonly List<Match> _tokens;
    private int _next;

    /// <exception cref="Fault">The first mistake in the file.</exception>
    public ProtoFile(string path, SourceText text)
    {
        _path = path;
        _text = text;
        // A comment token runs to the end of its line and may include a carriage return, hence
        // TrimEnd.
        _tokens = TokenPattern
            .Matches(text.ToString())
            .Cast<Match>()
            .Where(t => !t.Value.StartsWith("//") || t.Value.TrimEnd() == KeepEmpty)
            .ToList();
        while (_next < _tokens.Count)
        {
            switch (Take())
            {
                case "message":
                    Messages.Add(ReadMessage());
                    break;
                case "enum":
                    Enumerations.Add(ReadEnumeration());
                    break;
                case "option":
                    ReadOption();
                    break;
                case "syntax":
                case "package":
                case "import":
                    SkipStatement();
                    break;
                default:
                    throw Error("a message, an enum, an import or an option belongs here");
            }
        }
    }

    private void ReadOption()
    {
        // Other options are skipped up to their semicolon.
        if (TryTake("csharp_namespace"))
        {
            Expect("=");
            Namespace = Take().Trim('"');
        }
        SkipStatement();
    }

    private Message ReadMessage()
    {
        // Initializers run in the order written, so Place is the position of the name just taken.
        var message = new Message { Name = Take(), Place = LastTaken() };
        Expect("{");
        while (!TryTake("}"))
            message.Fields.Add(ReadField());
        // The generated writer and the schema follow this order, whatever the order in the file.
        message.Fields.Sort((a, b) => a.Number.CompareTo(b.Number));
        return message;
    }

    private Field ReadField()
    {
        var field = new Field();
        string label = Take();
        if (label != "optional" && label != "repeated")
            throw Error("a field starts with 'optional' or 'repeated'");
        field.Repeated = label == "repeated";
        field.Type = Take();
        field.Place = LastTaken();
        field.Name = Take();
        Expect("=");
        field.Number = TakeNumber();
        if (TryTake("["))
        {
            do
            {
                string option = Take();
                Expect("=");
                if (option == "packed")
                    field.Packed = Take() == "true";
                else if (option == "default")
                    field.Default = (uint)TakeNumber();
                else
                    throw Error("only the options 'packed' and 'default' are known");
            } while (TryTake(","));
            Expect("]");
        }
        Expect(";");
        // The mark stands after the semicolon, so it can be read only here.
        field.KeepEmpty = TryTake(KeepEmpty);
        // The test fails a uint32 list without "packed = true" and any other list with it.
        if (field.Repeated && (field.Type == "uint32") != field.Packed)
            throw Error("lists of uint32 are packed, other lists are not");
        if (field.Default != 0 && (field.Repeated || field.Type != "uint32"))
            throw Error("only uint32 fields take a default");
        if (field.KeepEmpty && !field.Packed)
            throw Error("'keep-empty' belongs to packed lists only");
        return field;
    }

    private Enumeration ReadEnumeration()
    {
        var enumeration = new Enumeration { Name = Take() };
        Expect("{");
        while (!TryTake("}"))
        {
            string name = Take();
            // This skips options such as allow_alias, so no constant can be called "option".
            if (name == "option")
            {
                SkipStatement();
                continue;
            }
            Expect("=");
            enumeration.Constants.Add((name, TakeNumber()));
            Expect(";");
        }
        return enumeration;
    }

    /// <summary>
    /// At the end of the file this throws, which also ends the loops that wait for a closing token.
    /// </summary>
    private string Take() => _next < _tokens.Count ? _tokens[_next++].Value : throw Error("the file ends too early");

    /// <summary>
    /// The cursor moves only on a match, so callers can try one token and go on with another.
    /// </summary>
    private bool TryTake(string token)
    {
        if (_next >= _tokens.Count || _tokens[_next].Value.TrimEnd() != token)
            return false;
        _next++;
        return true;
    }

    /// <summary>
    /// The wrong token is consumed too, so that the error points at it.
    /// </summary>
    private void Expect(string token)
    {
        if (Take() != token)
            throw Error($"'{token}' belongs here");
    }

    /// <summary>
    /// Only decimal numbers in the range of int pass; a hexadecimal one is a mistake.
    /// </summary>
    private int TakeNumber() => int.TryParse(Take(), out int number) ? number : throw Error("a number belongs here");

    private void SkipStatement()
    {
        while (Take() != ";") { }
    }

    /// <summary>
    /// Before the first Take this gives the first token, and in a file without tokens position 0.
    /// </summary>
    private Place LastTaken() => new(_path, _text, _tokens.Count == 0 ? 0 : _tokens[Math.Max(0, _next - 1)].Index);

    private Fault Error(string message) => new(LastTaken(), message);
}
