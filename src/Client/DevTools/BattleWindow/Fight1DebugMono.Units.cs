/*
 * Holds what the battle window knows about the two sides, their heroes and soldier groups, and the
 * cards and properties of those units. InitData fills a record from its first table and UpdateData
 * takes in the values that a later table brings; drawing only reads the fields. A side draws its
 * units as rows, and the button in a row hands the unit to onPropFunc, after which DrawProperties
 * can show its details. The numbers pass through CommonFight1Util, so a faulty one becomes 0 and
 * does not stop the rest of the record.
 */
using static CommonFight1Util;

// The records of sides and units: how each is read from the scripts' tables, and its row in the window.
public partial class Fight1DebugMono
{
    public abstract class cDataBase
    {
        public abstract void InitData(LuaTableRef table);

        /// <summary>
        /// Does nothing unless overridden, so a record without later changes needs no code for
        /// them.
        /// </summary>
        public virtual void UpdateData(LuaTableRef table) { }

        public abstract void OnGUI();
    }

    public sealed class cSideData(int side) : cDataBase
    {
        const float Height = 280;

        public readonly int side = side;
        public long hp;
        public long maxHp;

        /// <summary>The side's combat power.</summary>
        public uint zhanli;
        /// <summary>
        /// Both lists keep the order in which units were added, so the rows do not jump between
        /// frames.
        /// </summary>
        public readonly OrderedDictionary<int, cHeroData> heroList = [];
        public readonly OrderedDictionary<int, cSoldierData> soldierList = [];
        Vector2 scrollPos;

        public override void InitData(LuaTableRef table)
        {
            hp = ConvertLong(table.Get("hp"));
            maxHp = ConvertLong(table.Get("maxHp"));
            zhanli = ConvertUInt(table.Get("zhanli"));
        }

        /// <summary>
        /// Only the hit points change after the start; maxHp and zhanli keep the values from
        /// InitData.
        /// </summary>
        public override void UpdateData(LuaTableRef table) => hp = HitPoints(table);

        /// <summary>Draws the side's units. The left side takes half of the window, the right one the rest.</summary>
        public override void OnGUI() =>
            scrollPos = DebugGui.ScrollView(scrollPos, side == 1 ? rcFullWindow.Width / 2 - 12 : 0, Height, DrawUnits);

        /// <summary>
        /// Runs inside the scroll view of OnGUI: the side's totals first, then heroes, then soldier
        /// groups.
        /// </summary>
        void DrawUnits()
        {
            Label("阵营：" + FightDebugWords.Side(side));
            Label("战力：" + zhanli);
            Label($"HP：{hp}/{maxHp}");
            DebugGui.Space(10);
            foreach (var hero in heroList.Values)
                hero.OnGUI();
            DebugGui.Space(10);
            foreach (var troop in soldierList.Values)
                troop.OnGUI();
        }
    }

    public abstract class cUnitBase : cDataBase
    {
        public int id;
        public string name = "";

        /// <summary>The unit's side: 1 is left, 2 is right.</summary>
        public int side;
        public long hp;
        public long maxHp;

        /// <summary>Opens the property window.</summary>
        public Action<cUnitBase>? onPropFunc;

        /// <summary>
        /// Reads what heroes and soldier groups have in common; overrides call it first and then
        /// add their own values. It sets neither id nor side, so these have to be assigned
        /// separately.
        /// </summary>
        public override void InitData(LuaTableRef table)
        {
            name = ConvertString(table.Get("name"));
            hp = ConvertLong(table.Get("hp"));
            maxHp = ConvertLong(table.Get("maxHp"));
        }

        /// <summary>Draws the body of the property window.</summary>
        public abstract void DrawProperties();

        /// <summary>
        /// Draws the start of a unit's row, which is its id, name and property button. The caller
        /// must have opened the horizontal group already, so that its own labels follow on the same
        /// line.
        /// </summary>
        protected void DrawRowStart(float nameWidth)
        {
            Label($"[{id}][{name}]", nameWidth);
            // Without a handler a click has no effect.
            if (DebugGui.Button("属性", 50))
                onPropFunc?.Invoke(this);
        }
    }

    public sealed class cHeroData : cUnitBase
    {
        public long level;
        /// <summary>
        /// The unsigned fields cannot hold a negative number: -5 overflows in ConvertUInt, which
        /// logs it and gives 0.
        /// </summary>
        public uint anger;
        public uint maxAnger;

        /// <summary>The physical attack. In the names of attack and defence, w stands for physical and f for magic.</summary>
        public uint wAtk;
        public uint fAtk;
        public uint wDef;
        public uint fDef;
        public readonly OrderedDictionary<uint, cUnitPro> propDic = [];

        /// <summary>The remaining hit points in percent, with two decimals at most.</summary>
        public double Percentage => maxHp == 0 ? 0 : Math.Round((double)hp / maxHp * 100, 2);

        public override void InitData(LuaTableRef table)
        {
            base.InitData(table);
            level = ConvertLong(table.Get("level"));
            anger = ConvertUInt(table.Get("anger"));
            maxAnger = ConvertUInt(table.Get("maxAnger"));
        }

        /// <summary>
        /// Takes only attack, defence and the property list. The values from InitData, such as hp,
        /// level and anger, are left as they are.
        /// </summary>
        public override void UpdateData(LuaTableRef table)
        {
            wAtk = ConvertUInt(table.Get("wAtk"));
            fAtk = ConvertUInt(table.Get("fAtk"));
            wDef = ConvertUInt(table.Get("wDef"));
            fDef = ConvertUInt(table.Get("fDef"));
            // Merges into the existing properties, so one that this table does not mention keeps
            // its last value.
            cUnitPro.Merge(table, propDic);
        }

        public override void OnGUI()
        {
            using var row = DebugGui.Horizontal();
            DrawRowStart(120);
            Label($"[hp] {hp}/{maxHp}({Percentage}%)", 300);
            Label($"[anger]{anger}/{maxAnger}", 200);
            Label("[物攻] " + wAtk, 150);
            Label("[法攻] " + fAtk, 150);
            Label("[物防] " + wDef, 150);
            Label("[法防] " + fDef, 150);
        }

        public override void DrawProperties()
        {
            Label("等级：" + level);
            cUnitPro.Draw(propDic);
        }
    }

    /// <summary>A group of soldiers.</summary>
    public sealed class cSoldierData : cUnitBase
    {
        public uint count;
        public uint maxCount;
        public uint atk;
        public uint def;

        /// <summary>The hit points of one soldier.</summary>
        public uint singleHp;

        /// <summary>The group's cards. Every update appends its cards, also those that are here already.</summary>
        public readonly List<cUnitCard> cards = [];

        /// <summary>
        /// The strength is read here as well as in UpdateData, so cards in the first table are
        /// listed from the start. maxCount is read only here.
        /// </summary>
        public override void InitData(LuaTableRef table)
        {
            base.InitData(table);
            maxCount = ConvertUInt(table.Get("maxCount"));
            ReadStrength(table);
        }

        public override void UpdateData(LuaTableRef table)
        {
            hp = HitPoints(table);
            ReadStrength(table);
        }

        public override void OnGUI()
        {
            using var row = DebugGui.Horizontal();
            DrawRowStart(150);
            Label("[hp] " + hp, 150);
            Label("[count] " + count, 150);
            Label("[atk] " + atk, 100);
            Label("[def] " + def, 100);
            Label("[singleHp] " + singleHp, 100);
        }

        /// <summary>
        /// Draws each card's id with its properties below. A card that came with several updates
        /// appears once for each of them, with the values it had then.
        /// </summary>
        public override void DrawProperties()
        {
            foreach (var card in cards)
            {
                Label(card.id + "：");
                cUnitPro.Draw(card.propDic);
            }
        }

        /// <summary>
        /// Shared by InitData and UpdateData: the four numbers are overwritten, whereas the cards
        /// are added to the list.
        /// </summary>
        void ReadStrength(LuaTableRef table)
        {
            count = ConvertUInt(table.Get("count"));
            atk = ConvertUInt(table.Get("atk"));
            def = ConvertUInt(table.Get("def"));
            singleHp = ConvertUInt(table.Get("singleHp"));
            // The handle is released at the end of the method. If "prop" is not a table, the list
            // is null and the loop runs over nothing.
            using var list = ConvertTable(table.Get("prop"));
            foreach (var card in list?.OnlyTables() ?? [])
                cards.Add(new cUnitCard(card));
        }
    }

    public sealed class cUnitCard
    {
        public readonly uint id;
        public readonly OrderedDictionary<uint, cUnitPro> propDic = [];

        /// <summary>
        /// Copies everything it needs from the table, so the card keeps no reference to it.
        /// </summary>
        public cUnitCard(LuaTableRef table)
        {
            id = ConvertUInt(table.Get("id"));
            cUnitPro.Merge(table, propDic);
        }
    }

    /// <summary>A property of a hero or a card.</summary>
    public sealed class cUnitPro(uint id, string name)
    {
        public readonly uint id = id;
        public readonly string name = name;
        /// <summary>
        /// The only part of a property that changes; id and name are fixed when it is created.
        /// </summary>
        public uint value;

        /// <summary>Takes in the list "prop" of a table. A known property gets the new value and keeps its name.</summary>
        public static void Merge(LuaTableRef owner, OrderedDictionary<uint, cUnitPro> properties)
        {
            using var list = ConvertTable(owner.Get("prop"));
            foreach (var entry in list?.OnlyTables() ?? [])
            {
                uint id = ConvertUInt(entry.Get("id"));
                // Id 0 also stands for an id that could not be converted, so such entries are left
                // out and do not share one false property.
                if (id == 0)
                    continue;
                // The name is read only for a new id. If id 7 comes with 30 and later with 45,
                // there is still one property, with its first name and the value 45.
                if (!properties.TryGetValue(id, out var property))
                    properties[id] = property = new cUnitPro(id, ConvertString(entry.Get("name")));
                // Runs for new and known properties alike; if a list has the same id twice, the
                // later entry wins.
                property.value = ConvertUInt(entry.Get("value"));
            }
        }

        public static void Draw(OrderedDictionary<uint, cUnitPro> properties)
        {
            foreach (var property in properties.Values)
                Label(property.name + "：" + property.value);
        }
    }
}
