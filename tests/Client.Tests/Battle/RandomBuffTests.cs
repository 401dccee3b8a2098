/*
 * Gives random buff orders to a single hero and compares what it shows with a small model.
 * GiveOrder tells an order and updates the model's fields. After about two of three orders the
 * test lets loads and effects finish, and Check writes both sides as text and compares them. Icons
 * and active buffs are kept apart because they differ: one removal ends a buff's effect but takes
 * only one from the count on its icon.
 */
using Engine;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>
/// Random buffs: they come, stack and end in any order, while their hero falls, rises, hides, is reset and gets other models. What the hero
/// shows is compared with a plain list of its buffs. BUFFS=60 plays more of them.
/// </summary>
public sealed class RandomBuffTests : HeroActionTest
{
    const int Orders = 60;

    static readonly int[] allBuffs = [Strong, Ice, MoreIce, Sheep, Hidden];

    readonly List<string> told = [];

    /// <summary>The count of each buff's icon, in the order in which the buffs came.</summary>
    readonly List<(int Buff, int Count)> icons = [];
    /// <summary>
    /// The buffs whose effect is on. An icon may still be shown for a buff that is no longer in
    /// here.
    /// </summary>
    readonly HashSet<int> active = [];
    bool isDead;
    bool isHidden;
    /// <summary>
    /// Ice alone does not freeze. It takes a trigger while an ice buff is active.
    /// </summary>
    bool isFrozen;
    /// <summary>
    /// False for an active sheep buff if the hero has changed its model since.
    /// </summary>
    bool isSheep;

    public static TheoryData<int> Battles => Seeds.Wanted("BUFFS", 4);

    [Theory, MemberData(nameof(Battles))]
    public void A_hero_shows_the_buffs_that_it_has(int seed)
    {
        var random = new Random(seed);
        Warm("role/w_yang_skin", "role/knight", "role/archer");
        Muster();
        for (int i = 0; i < Orders; i++)
        {
            GiveOrder(random);
            // One order in three is followed by the next at once, so that orders also meet models
            // that are still loading.
            if (random.Next(3) == 0)
                continue;
            FinishLoads();
            Pass(1.5f); // until vanish effects are over
            Check();
        }
        // A reset must clear away every effect, also those that go on without end.
        Tell("FightUtil.OnUnitReset(0x101)");
        FinishLoads();
        Pass(1.5f);
        Assert.Equal(0, effects.Count);
    }

    void GiveOrder(Random random)
    {
        int buff = allBuffs[random.Next(allBuffs.Length)];
        // It is -1 when the buff has no icon.
        int at = icons.FindIndex(icon => icon.Buff == buff);
        switch (random.Next(16))
        {
            case < 5:
                Tell($"buff(0x101, 1, {buff}, 1)");
                // A new icon goes to the end of the row. One that is there keeps its place and
                // counts up.
                if (at < 0)
                    icons.Add((buff, 1));
                else
                    icons[at] = (buff, icons[at].Count + 1);
                // Add runs for every buff and returns false for one that is already active, so a
                // second sheep buff does not bring back a shape that a model change has taken.
                isSheep |= active.Add(buff) && buff == Sheep;
                break;
            case < 9:
                Tell($"buff(0x101, 3, {buff}, 0)");
                // With a count of 3 the icon stays and shows 2, yet the buff's effect ends at this
                // first removal.
                if (at >= 0 && icons[at].Count > 1)
                    icons[at] = (buff, icons[at].Count - 1);
                else if (at >= 0)
                    icons.RemoveAt(at);
                active.Remove(buff);
                break;
            case 9:
                int count = random.Next(1, 5);
                Tell($"buff(0x101, 2, {buff}, {count})");
                // Setting a count neither brings an icon that is missing nor makes the buff
                // active.
                if (at >= 0)
                    icons[at] = (buff, count);
                break;
            case 10 when !isDead:
                Tell("FightUtil.OnUnitStateChange(0x101, 1)");
                isDead = true;
                // Death ends active ice with its whole icon, whatever the count. Ice whose effect
                // was already over keeps its icon. This must be done before the set is emptied of
                // ice.
                icons.RemoveAll(icon => icon.Buff is Ice or MoreIce && active.Contains(icon.Buff));
                active.ExceptWith([Ice, MoreIce]);
                break;
            case 11 when isDead:
                Tell("FightUtil.OnUnitStateChange(0x101, 0)");
                isDead = false;
                break;
            case 12:
                isHidden = !isHidden;
                Tell($"FightUtil.OnUnitSetActive(0x101, {(isHidden ? "false" : "true")})");
                break;
            case 13 when random.Next(2) == 0:
                Tell("FightUtil.OnUnitReset(0x101)");
                // A reset revives the hero and drops all buffs, but whether it is hidden stays as
                // it was.
                isDead = false;
                icons.Clear();
                active.Clear();
                break;
            case 14 when !isDead:
                Tell($"FightUtil.OnUnitChange(unit(0x101, {{ hero = {{ id = {random.Next(1, 3)} }} }}))");
                isSheep = false; // the newest model is worn
                break;
            case 15 when !isDead:
                // Logged by hand, because this call goes straight to the hero and not through
                // Tell.
                told.Add("trigger");
                Hero(Own).OnTriggerAnim();
                isFrozen |= active.Contains(Ice) || active.Contains(MoreIce);
                break;
        }
        // Run after every order: the hero thaws when its last ice is gone, and is a sheep no
        // longer than the buff is active.
        isFrozen &= active.Contains(Ice) || active.Contains(MoreIce);
        isSheep &= active.Contains(Sheep);
    }

    void Check()
    {
        var body = Hero(Own).GetBody()!;
        string seen = $"{Shown()} wool {RigSearch.Find("wool", body) != null} clear {IsClear(body)}";
        var counts = icons
            .Where(icon => icon.Buff != Hidden) // whose row has no picture
            .Select(icon => icon.Count > 1 ? $"{icon.Count}" : "");
        // Two of one buff and then one of another give "[2],[]". The dead and the hidden show no
        // row.
        string row = isDead || isHidden ? "" : string.Join(",", counts.Select(count => $"[{count}]"));
        string wanted = $"{row} wool {isSheep} clear {active.Contains(Hidden)}";
        // Effect and animator are compared only while the hero is shown.
        if (!isHidden)
        {
            seen += $" endless {Live("endless").Count} speed {body.GameObject.GetComponent<Animator>()!.Speed}";
            wanted += $" endless {(active.Contains(Strong) && !isDead ? 1 : 0)} speed {(isFrozen ? 0 : 1)}";
        }
        Assert.True(seen == wanted, $"seen:   {seen}\nwanted: {wanted}\n{string.Join('\n', told)}");
    }

    /// <summary>
    /// A row that is hidden, itself or through a parent, counts as empty. Labels are read in the
    /// order of the hierarchy, so the order of the icons is checked too.
    /// </summary>
    static string Shown() =>
        string.Join(
            ",",
            Ctrl(Own).headBuffIconTransform!.GameObject is { ActiveInHierarchy: true } row
                ? row.GetComponentsInChildren<Text>().Select(label => $"[{label.Content}]")
                : []
        );

    /// <summary>
    /// The first renderer stands for the whole body. Inactive ones are included, so this also works
    /// for a hidden hero.
    /// </summary>
    static bool IsClear(Transform body) =>
        body.GameObject.GetComponentsInChildren<MeshRenderer>(true)[0].Material!.Shader!.Name == "Custom/TextureAlpha";

    void Tell(string order)
    {
        told.Add(order);
        Do(order);
    }
}
