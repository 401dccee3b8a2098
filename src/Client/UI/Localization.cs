/*
 * Looks up texts for the current language and tells the root canvases when it changes. The first
 * lookup takes the language from Prefs, or from the device, and the language setter passes it to
 * LoadAndSelect. That selects a column if LoadCSV has filled the table of several languages, and
 * otherwise loads two single-language tables through Load and Set. languageIndex decides which
 * kind of table Find reads, for both values of isauto.
 */
using System.Text;
using kq.res;

/// <summary>
/// Texts by key. Each language has two tables: the ordinary one, and the "_uam" one for keys that are looked up with
/// <c>isauto</c> false. A table with several languages, one a column, may take the place of either.
/// </summary>
[LuaVisible("Localization")]
public static class Localization
{
    /// <summary>
    /// False makes the next lookup run ChooseLanguage; Set puts it back to false.
    /// </summary>
    static bool localizationHasBeenSet;
    static string[] languages = [];
    static string _language = "";

    /// <summary>The column of the current language; -1 while single-language tables are in use.</summary>
    static int languageIndex = -1;
    static Dictionary<string, string> _oldDictionary = [];
    static Dictionary<string, string> uamOldDictionary = [];
    static readonly Dictionary<string, string[]> _dictionary = [];
    static readonly Dictionary<string, string[]> uamDictionary = [];

    public static Dictionary<string, string[]> dictionary => _dictionary;
    public static Dictionary<string, string> oldDictionary => _oldDictionary;
    public static Dictionary<string, string[]> UnautomaticDictionary => uamDictionary;
    public static Dictionary<string, string> UnautomaticoldDictionary => uamOldDictionary;

    [LuaHidden]
    public static string[] knownLanguages => languages;

    [LuaHidden]
    public static bool isActive => true;

    public static string language
    {
        get => _language;
        set
        {
            if (_language == value)
                return;
            // Stays changed even if loading fails, so setting the same language again does
            // nothing; Reload does try again.
            _language = value;
            LoadAndSelect(value);
        }
    }

    public static void Reload() => LoadAndSelect(_language);

    /// <summary>Returns the text for a key, or the key itself when there is no text for it.</summary>
    public static string Get(string key, bool isauto) => Find(key + " Mobile", isauto) ?? Find(key, isauto) ?? key;

    [LuaHidden]
    public static string Localize(string key) => Get(key, true);

    /// <summary>
    /// Tries the same two keys as Get.
    /// </summary>
    public static bool Exists(string key, bool isauto) => Has(key + " Mobile", isauto) || Has(key, isauto);

    /// <summary>Loads the ordinary and the "_uam" table of one language. The first asset's name is the language's name.</summary>
    public static void Load(TextAsset asset, TextAsset asset2) => Set(asset.Name, ReadDictionary(asset), ReadDictionary(asset2));

    public static void Set(string languageName, Dictionary<string, string> table, Dictionary<string, string> table2)
    {
        _language = languageName;
        Prefs.SetString("Language", languageName);
        // Both tables are kept by reference, and SelectLanguage later empties the first in place,
        // so a caller should not go on using it.
        _oldDictionary = table;
        uamOldDictionary = table2;
        localizationHasBeenSet = false;
        languageIndex = -1;
        languages = [languageName];
        // Comes last, because OnLocalize handlers may look up texts and need the new tables and
        // index.
        NotifyLocalize();
    }

    /// <summary>Reads a table of several languages, whose first row names the languages.</summary>
    public static bool LoadCSV(TextAsset asset)
    {
        var rows = ReadCsv(asset.Text);
        if (rows.Count == 0 || rows[0].Count < 2)
            return false;
        // Gives the header row a fixed key, under which SelectLanguage finds the language names.
        rows[0][0] = "KEY";
        languages = [.. rows[0].Skip(1)];
        _dictionary.Clear();
        // Only fills the table; the column is chosen when LoadAndSelect next runs.
        foreach (var row in rows)
            AddCSV(row);
        return true;
    }

    static string? Find(string key, bool isauto)
    {
        ChooseLanguage();
        var (many, single) = isauto ? (_dictionary, _oldDictionary) : (uamDictionary, uamOldDictionary);
        if (languageIndex == -1)
            return single.GetValueOrDefault(key);
        // A row too short for the column gives null. Null, unlike an empty text, sends Get on to
        // the plain key and then to the key itself.
        return many.TryGetValue(key, out var texts) && languageIndex < texts.Length ? texts[languageIndex] : null;
    }

    static bool Has(string key, bool isauto)
    {
        ChooseLanguage();
        // Checks both kinds of table whatever languageIndex is, so true does not promise that Get
        // finds a text in the current column.
        return isauto
            ? _dictionary.ContainsKey(key) || _oldDictionary.ContainsKey(key)
            : uamDictionary.ContainsKey(key) || uamOldDictionary.ContainsKey(key);
    }

    static void ChooseLanguage()
    {
        if (localizationHasBeenSet)
            return;
        localizationHasBeenSet = true;
        // If this loads tables, Set clears the flag and the next lookup comes here again. Prefs
        // then holds the name Set stored, so the setter returns at once.
        language = Prefs.GetString("Language", Device.Language);
    }

    static void LoadAndSelect(string value)
    {
        if (value != "")
        {
            // Single-language tables are loaded only while the table of several languages is
            // empty. A failed load leaves the former tables in use.
            if (_dictionary.Count == 0 && !LoadDictionary(value))
                return;
            if (SelectLanguage(value))
                return;
        }
        // After a single-language load SelectLanguage finds no column, so a filled ordinary table
        // is what counts as success here.
        if (_oldDictionary.Count > 0)
            return;
        _dictionary.Clear();
        uamDictionary.Clear();
        uamOldDictionary.Clear();
        if (value == "")
            Prefs.Delete("Language");
    }

    static bool LoadDictionary(string value)
    {
        // Both assets must load, or neither is used. For "French" the first is "French" in
        // text/french.vaskel and the second "French_uam" in text/french_uam.vaskel.
        if (Read(value) is not { } first || Read(value + "_uam") is not { } second)
            return false;
        Load(first, second);
        return true;

        static TextAsset? Read(string name) =>
            AssetLoader2.Instance?.loadUIObject("text/" + name.ToLowerInvariant() + ".vaskel", name, typeof(TextAsset)) as TextAsset;
    }

    static bool SelectLanguage(string name)
    {
        languageIndex = -1;
        // Header and rows both drop their first field, so positions agree: with KEY,English,French
        // the name French gives 1, and texts[1] is the French text.
        int column = _dictionary.TryGetValue("KEY", out var names) ? Array.IndexOf(names, name) : -1;
        if (column < 0)
            return false;
        _oldDictionary.Clear();
        languageIndex = column;
        _language = name;
        Prefs.SetString("Language", name);
        NotifyLocalize();
        return true;
    }

    static void NotifyLocalize()
    {
        // Loops over a copy, as handlers may add or remove canvases.
        foreach (var canvas in Canvas.All.ToList())
            if (canvas != null && canvas.IsRoot)
                canvas.GameObject.BroadcastMessage("OnLocalize");
    }

    static Dictionary<string, string> ReadDictionary(TextAsset asset)
    {
        var table = new Dictionary<string, string>();
        foreach (string line in asset.Text.Split('\n'))
        {
            int equals = line.IndexOf('=');
            if (equals < 0 || line.StartsWith("//"))
                continue;
            // Splits at the first equals sign, so "a=b=c" gives key "a" and text "b=c". Trim also
            // drops a carriage return, and a repeated key keeps its last text.
            table[line[..equals].Trim()] = line[(equals + 1)..].Trim().Replace("\\n", "\n");
        }
        return table;
    }

    static void AddCSV(List<string> row)
    {
        if (row.Count < 2)
            return;
        // Unlike ReadDictionary, a repeated key keeps its first row.
        if (!_dictionary.TryAdd(row[0], [.. row.Skip(1)]))
            Log.Error("Unable to add '" + row[0] + "' to the Localization dictionary.\nthe key is there already");
    }

    /// <summary>Splits CSV text into rows. Quoted fields may hold commas and line breaks; a doubled quote stands for one.</summary>
    static List<List<string>> ReadCsv(string text)
    {
        var rows = new List<List<string>>();
        var row = new List<string>();
        var field = new StringBuilder();
        bool quoted = false;
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (c == '"')
            {
                // Only inside quotes does a pair count as one quote: "say ""hi""" is read as say
                // "hi". Outside quotes, a carriage return matches no branch and is dropped.
                if (quoted && i + 1 < text.Length && text[i + 1] == '"')
                    field.Append(text[++i]);
                else
                    quoted = !quoted;
            }
            else if (quoted || c is not (',' or '\n' or '\r'))
                field.Append(c);
            else if (c == ',')
                EndField();
            else if (c == '\n')
                EndRow();
        }
        // Keeps a last row that has no line break after it.
        if (field.Length > 0 || row.Count > 0)
            EndRow();
        return rows;

        void EndField()
        {
            row.Add(field.ToString().Replace("\\n", "\n"));
            field.Clear();
        }

        void EndRow()
        {
            EndField();
            // A blank line yields a single empty field and is left out.
            if (row.Count > 1 || row[0] != "")
                rows.Add(row);
            // Needs a new list, since rows now holds the old one.
            row = [];
        }
    }
}
