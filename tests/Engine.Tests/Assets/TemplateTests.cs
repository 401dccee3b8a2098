/*
 * Reads templates from XML text and checks the objects, field values and wired calls that come
 * out, as well as the errors for faulty input. Sample offers a field for each kind of value a
 * template can set, and its heard text records which wired calls arrived and in what order. The
 * first test instantiates the template before it looks at the values, so that references are
 * checked in the copy. The others look at the error log, which the fixture's Read leads into with
 * a fixed file name.
 */
using System.Text;

namespace Engine.Tests;

/// <summary>
/// The template writes angry in lower case, so names of values are matched without regard to case.
/// </summary>
public enum Mood
{
    Calm,
    Angry,
}

/// <summary>A component with a field of every kind.</summary>
[Authored]
public sealed class Sample : Component
{
    /// <summary>
    /// The template leaves speed out for the object Start, which must then keep this 3.
    /// </summary>
    public float speed = 3;
    public int count;
    public bool open;
    public Mood mood;
    public Color tint;
    public Vector3 place;
    public Curve? path;
    public GameObject? target;
    public Sample? partner;
    public Transform? spot;
    public GameObject[] corners = [];
    public List<Note> notes = [];
    public Note? single;
    /// <summary>
    /// Templates name this event clicked; the case of its first letter does not matter.
    /// </summary>
    public Signal Clicked = new();
    public Signal<string> Typed = new();
    public string heard = "";

    /// <summary>
    /// Serves both kinds of wiring: with a text given in the template it gets that text, without
    /// one it gets the value that was raised.
    /// </summary>
    [Callable]
    public void Hear(string text) => heard += text + ";";

    [Callable]
    public void Ring() => heard += "ring;";

    /// <summary>
    /// Lacks the Callable mark, so a template that wires a call to it gets an error instead.
    /// </summary>
    public void Secret() => heard += "secret;";
}

public class TemplateTests : WorldTest
{
    /// <summary>
    /// The first argument is the place that errors begin with, followed by the line number in
    /// brackets.
    /// </summary>
    GameObject? Read(string xml) => Templates.Read("ui/login, Login.xml", Encoding.UTF8.GetBytes(xml));

    [Fact]
    public void A_template_gives_copies_whose_references_point_into_the_copy()
    {
        var template = Read(
            """
            <template>
              <!-- references may point forward -->
              <object name="Panel" id="root" rect="fill 10,20,30,40">
                <Sample speed="1.5" Count="7" open="true" mood="angry" tint="#ff000080" place="1,2,3" path="0 0; 1 2" target="#start"
                        partner="#start.Sample" spot="#start">
                  <field name="corners"><item v="#start"/><item v="#root"/></field>
                  <field name="notes"><item text="first" about="#start"/><item text="second"/></field>
                  <field name="single" text="alone"/>
                  <call event="clicked" target="#start.Sample" method="Hear" text="go"/>
                  <call event="clicked" target="#start.Sample" method="Ring"/>
                  <call event="typed" target="#start.Sample" method="Hear"/>
                </Sample>
                <object name="Start" id="start" rect="tr -5,-6 100x50" rot="0,0,90" scale="2"><Sample/></object>
                <object name="Hidden" active="false" layer="11" pos="4,5,6"/>
              </object>
            </template>
            """
        )!;
        Assert.Empty(Errors);
        // Reading a template must not put anything into the scene; the copy made next does that.
        Assert.Empty(Scenes.Roots);

        var panel = GameObject.Instantiate(template);
        var start = panel.Transform.GetChild(0).GameObject;
        var hidden = panel.Transform.GetChild(1).GameObject;
        var sample = panel.GetComponent<Sample>()!;
        Assert.Equal(
            (1.5f, 7, true, Mood.Angry, new Vector3(1, 2, 3)),
            (sample.speed, sample.count, sample.open, sample.mood, sample.place)
        );
        // The last two digits are alpha: hexadecimal 80 is 128.
        Assert.Equal(Color.FromBytes(255, 0, 0, 128), sample.tint);
        // The path runs from 0 at time 0 to 2 at time 1, so halfway it is 1.
        Assert.Equal(1, sample.path!.Evaluate(0.5f), 3);
        // The same object is reached in three ways: as an object, as its Sample and as its
        // Transform. The expected ones belong to the copy.
        Assert.Equal(
            [start, start.GetComponent<Sample>(), start.Transform],
            new EngineObject?[] { sample.target, sample.partner, sample.spot }
        );
        Assert.Equal([start, panel], sample.corners);
        Assert.Equal("first second alone", $"{sample.notes[0].text} {sample.notes[1].text} {sample.single!.text}");
        Assert.Same(start, sample.notes[0].about);
        Assert.Equal(3, start.GetComponent<Sample>()!.speed); // not set in the template: the class's default

        sample.Clicked.Raise();
        sample.Typed.Raise("text");
        // Clicked runs its two calls in the order of the template, which gives go and ring; Typed
        // then passes on its own value, text.
        Assert.Equal("go;ring;text;", start.GetComponent<Sample>()!.heard);

        // The four numbers of fill are distances from the left, top, right and bottom edges. The
        // left 10 and bottom 40 make OffsetMin, while the right 30 and top 20 count inwards and so
        // are negative in OffsetMax.
        Assert.Equal((new Vector2(10, 40), new Vector2(-30, -20)), (panel.Rect!.OffsetMin, panel.Rect.OffsetMax));
        // The letters tr set the pivot to the top right corner, (1, 1). Start names no layer and
        // is still on the UI layer.
        Assert.Equal(
            (Vector2.One, new Vector2(-5, -6), new Vector2(100, 50), Layers.UI),
            (start.Rect!.Pivot, start.Rect.AnchoredPosition, start.Rect.Size, start.Layer)
        );
        Assert.Equal((false, 11, new Vector3(4, 5, 6)), (hidden.ActiveSelf, hidden.Layer, hidden.Transform.LocalPosition));
    }

    [Theory]
    [InlineData("<Nonsense/>", "no component class Nonsense")]
    [InlineData("<Sample wrong=\"1\"/>", "Sample has no field wrong")]
    [InlineData("<Sample speed=\"fast\"/>", "speed=\"fast\" is no Single")]
    [InlineData("<Sample target=\"#nobody\"/>", "there is no object #nobody")]
    [InlineData("<Sample partner=\"#top.Canvas\"/>", "#top.Canvas has no Canvas")]
    [InlineData("<Sample target=\"@other:thing\"/>", "there is no GameObject @other:thing")]
    [InlineData("<Sample><call event=\"clicked\" target=\"#top.Sample\" method=\"Secret\"/></Sample>", "no callable method Secret")]
    [InlineData("<Sample><call event=\"clicked\" target=\"\" method=\"Ring\"/></Sample>", "there is no object")]
    [InlineData("<Sample><call event=\"clicked\" target=\"#top.Sample\" method=\"Ring\" text=\"x\"/></Sample>", "Ring takes no argument")]
    [InlineData("<object name=\"x\" rect=\"middle\"/>", "rect=\"middle\"")]
    [InlineData("<object name=\"x\" id=\"top\"/>", "id top is used twice")]
    [InlineData("<object name=\"Mark\"><RawImage/></object>", "RawImage wants a rect on 'Mark'")]
    [InlineData("<object name=\"x\"><Sample></object>", "the rest cannot be read")]
    public void A_fault_costs_one_line_with_file_and_place_and_its_own_part(string inside, string message)
    {
        ExpectError(message);
        // The faulty part stands alone on the third line, which is why the error has to begin with
        // the file name and (3). Top comes before it and must keep its count of 5 even where the
        // XML itself breaks off.
        var template = Read($"<template>\n<object name=\"Top\" id=\"top\"><Sample count=\"5\"/>\n{inside}\n</object></template>")!;
        string error = Assert.Single(Errors);
        Assert.StartsWith("ui/login, Login.xml(3): ", error);
        Assert.Contains(message, error);
        Assert.Equal(5, template.GetComponent<Sample>()!.count);
    }

    /// <summary>
    /// Tries an empty file, one that declares an entity, and 100,000 nested objects that are never
    /// closed. The last would overflow the stack if each level took a call of its own without a
    /// limit, and that ends the whole process in .NET. Each file costs one error.
    /// </summary>
    [Fact]
    public void Hostile_files_end_with_an_error()
    {
        ExpectError("the rest cannot be read");
        Assert.Null(Read(""));
        Assert.Null(Read("<!DOCTYPE t [<!ENTITY a \"aaaa\">]><template>&a;</template>"));
        Read("<template>" + string.Concat(Enumerable.Repeat("<object name=\"x\">", 100_000)));
        Assert.Equal(3, Errors.Count);
    }
}
