/*
 * Checks the catalogue of messages from three sides: the number registry, the encoded header and
 * the schema. CommandFactory finds a class by its two numbers, and MessageSchema finds the
 * description by number or name. The tests compare the two with each other and with fixed values,
 * so a message that is added or renumbered shows up here.
 */
using ProtoCmd;
using Xunit;

public class CatalogueTests
{
    [Fact]
    public void The_registry_holds_every_message_under_its_own_number()
    {
        var perCategory = new SortedDictionary<int, int>();
        for (uint category = 0; category < 256; category++)
        for (uint number = 0; number < 256; number++)
        {
            // All 65,536 pairs are tried, and pairs without a message are skipped; the counts
            // below catch one that has gone missing.
            if (CommandFactory.getType(category, number) is not { } type)
                continue;
            // A new message already carries its numbers as defaults, so nothing has to be set
            // before they are compared.
            var message = (ProtoMessage)Activator.CreateInstance(type)!;
            Assert.Equal((category, number), (message.cmdVal, message.paramVal));
            Assert.Equal(type.Name, MessageSchema.Find(category, number)!.Name);
            perCategory[(int)category] = perCategory.GetValueOrDefault((int)category) + 1;
        }
        // Each entry is category:count, so 1:10 means ten messages in category 1. The sorted
        // dictionary keeps the order stable. Adding or removing a message means changing this
        // text.
        Assert.Equal(
            "1:10 2:4 3:49 4:52 7:37 8:24 9:86 11:4 13:10 14:13 24:3 25:53 35:9 37:92 42:104 49:4 51:150 52:57 53:3 54:65 55:22 56:122 "
                + "57:27 58:16 59:35 60:92 61:20 62:20 63:26 64:108 65:39 66:14 67:30 68:20 69:9 70:6 71:1",
            string.Join(' ', perCategory.Select(c => $"{c.Key}:{c.Value}"))
        );
        Assert.Equal(typeof(stServerReturnLoginSuccessCmd), CommandFactory.getType(0, 260)); // the key 0 * 256 + 260 is that of 1/4
    }

    [Fact]
    public void The_header_moves_behind_a_scene_or_quest_id()
    {
        // Here field 1 is the scene id, and the timestamp moves to field 4. The largest id fills
        // ten bytes after the key 08; then 20 05 is field 4 with the value 5. The category and
        // number keep their defaults and are not written.
        var state = new stGetBuildState { dwSceneID = ulong.MaxValue, timestampVal = 5 };
        Assert.Equal(Convert.FromHexString("08FFFFFFFFFFFFFFFFFF012005"), RecordFiller.Encode(state));
        Assert.Equal(4, MessageSchema.Find(13, 1)!.Fields.Single(f => f.Name == "dwTimestamp").Number);
    }

    [Fact]
    public void The_schema_shows_plain_names_defaults_and_records()
    {
        // Single makes a misspelt or doubled field name fail at once.
        FieldSchema Field(string type, string name) => MessageSchema.Find(type)!.Fields.Single(f => f.Name == name);
        FieldSchema number = Field("stSkillActionUserCmd", "byParam");
        FieldSchema list = Field("stSkillActionUserCmd", "realTargets");
        Assert.Equal((FieldKind.UInt32, 9u, false), (number.Kind, number.Default, number.IsList));
        Assert.Equal((20, true, true), (list.Number, list.IsList, list.KeepEmpty));
        Assert.Equal(["x", "y"], Field("stSkillActionUserCmd", "destPos").Record!.Fields.Select(f => f.Name));
        // The schema must give the bare name, although params is a C# keyword.
        Assert.Contains(RecordFiller.Classes, c => MessageSchema.Find(c.Name)!.Fields.Any(f => f.Name == "params"));
        Assert.Null(MessageSchema.Find("stNoSuchCmd"));
    }
}
