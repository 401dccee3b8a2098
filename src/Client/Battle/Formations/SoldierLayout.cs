using System.Globalization;

namespace kq;

/// <summary>Parses the slots and the model count of a row of the soldier table. What cannot be parsed is logged and left out.</summary>
static class SoldierLayout
{
    /// <summary>
    /// Parses the slots of each side. "1&amp;-1,1:-1,-1|2&amp;1,1:1,-1" gives two slots to each of the sides 1 and 2; a slot's key is its
    /// index in its side's list.
    /// </summary>
    public static IEnumerable<SoldierUnit.SidePosInfo> Sides(SoldierbaseConfig row)
    {
        foreach (string entry in row.style(1).Split('|'))
        {
            if (entry.Split('&') is not [string sideText, string slots, ..])
                continue;
            if (int.TryParse(sideText, out int side))
                yield return ReadSide(row, side, slots);
            else
                Complain(row, $"style1 has the side \"{sideText}\", which is no number");
        }
    }

    /// <summary>The number of models at full hit points.</summary>
    public static int FullCount(SoldierbaseConfig row)
    {
        if (int.TryParse((row.ModelCnt ?? "").Split(',')[0], out int count))
            return Math.Max(0, count);
        Complain(row, $"ModelCnt \"{row.ModelCnt}\" does not begin with a number");
        return 0;
    }

    public static void Complain(SoldierbaseConfig row, string fault) =>
        LoggerHelper.Error($"{nameof(SoldierbaseConfig)} row {row.id}: {fault}");

    static SoldierUnit.SidePosInfo ReadSide(SoldierbaseConfig row, int side, string slots)
    {
        var table = new SoldierUnit.SidePosInfo { side = side };
        foreach (var (key, slot) in slots.Split(':').Index())
        {
            if (slot.Split(',') is not [string xText, string zText, ..])
                continue;
            LoggerHelper.Debug(xText);
            LoggerHelper.Debug(zText);
            if (TryRead(xText, out float x) && TryRead(zText, out float z))
                table.list[key] = new SoldierUnit.PosInfo(0, new Vector3(x, 0, z));
            else
                Complain(row, $"style1 has the slot \"{slot}\", which is no pair of numbers");
        }
        return table;
    }

    static bool TryRead(string text, out float number) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);
}
