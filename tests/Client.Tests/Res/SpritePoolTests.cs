/*
 * Checks how SpritePool puts pictures from bundles into images and gives the bundles back, and how
 * Localization reads its tables. The constructor writes loose bundles and starts the asset service
 * with debugRes on, so no version map is needed. SpritePool notes who shows a picture from which
 * bundle in abDict and texDict; an entry without users goes after a while, and the asset service
 * then starts its own wait in toDelAsset.
 */
using Engine;
using kq.res;
using Xunit;

public sealed class SpritePoolTests : CommonTest
{
    const string Atlas = "atlasnew/icons.vaskel";
    const string Common = "atlasnew/tongyong.vaskel";

    readonly AssetLoader2 loader;

    public SpritePoolTests()
    {
        // This has to be set before StartAssets, because the bundles lie loose under their plain
        // names and not under ids.
        AssetLoader2.debugRes = true;
        new BundleFolder("ui", loose: true)
            .Add(Atlas, [], m => m.AddSprites("red", "jade"))
            .Add(Common, [], m => m.AddSprites("heidi"))
            .Add("texturenew/a.vaskel", [], m => m.Add("kv", "texture", "kv.png", Engine.Tests.BundleMaker.Picture()))
            .Add(
                "text/chinese.vaskel",
                [],
                m => m.Add("Chinese", "text", "c.txt", "// comment\r\nhello = 你好\\n世界=1\r\nhello Mobile=\r\nbye=再见\r\n"u8.ToArray())
            )
            .Add("text/chinese_uam.vaskel", [], m => m.Add("Chinese_uam", "text", "c.txt", "hello=手动"u8.ToArray()))
            .Finish();
        new BundleFolder("res", loose: true).Finish();
        loader = StartAssets();
        new GameObject("timers").AddComponent<Timer2Runner>();
    }

    [Fact]
    public void A_bundle_is_given_back_when_nobody_has_shown_its_pictures_for_a_while()
    {
        var pool = SpritePool.instance;
        Image a = GameObject.NewElement("a").AddComponent<Image>();
        Image b = GameObject.NewElement("b").AddComponent<Image>();
        var raw = GameObject.NewElement("raw").AddComponent<RawImage>();
        pool.SetSprite("icons", "jade", a);
        pool.SetSprite("icons", "jade", b);
        // The atlas has no such sprite, so the image falls back to heidi from the common atlas.
        pool.SetSprite("icons", "nothing", b);
        pool.SetRawImage("texturenew/a", "kv", raw);
        Assert.Equal(("jade", "heidi", 9), (a.Sprite!.Name, b.Sprite!.Name, raw.Texture!.Width));

        EngineObject.Destroy(a.GameObject);
        Pass(100);
        // Image b shows the fallback by now but still counts as a user of the atlas it asked, so
        // the bundle stays even after 100 seconds.
        Assert.Contains(Atlas, pool.abDict.Keys);
        EngineObject.Destroy(b.GameObject);
        // The wait starts with the last user's end: after 30 seconds the entry is there, after 42
        // it is gone. The texture stays, as its image lives.
        Pass(30);
        Assert.Contains(Atlas, pool.abDict.Keys);
        Pass(12);
        Assert.Equal((0, 1), (pool.abDict.Count, pool.texDict.Count));
        Assert.Contains(Atlas, loader.uiLoader!.toDelAsset.Keys);
    }

    [Fact]
    public void A_row_that_shows_another_picture_lets_the_former_one_go()
    {
        var pool = SpritePool.instance;
        Image row = GameObject.NewElement("row").AddComponent<Image>();
        var raw = GameObject.NewElement("raw").AddComponent<RawImage>();
        pool.SetSprite("icons", "jade", row);
        // The same image takes a picture from another atlas, which has to end its use of the first
        // although the image itself lives on.
        pool.SetSprite("tongyong", "heidi", row);
        pool.SetRawImage("texturenew/a", "kv", raw);
        Pass(25);
        Assert.Equal([Atlas, Common], pool.abDict.Keys.Order());
        Pass(12);
        Assert.Equal([Common], pool.abDict.Keys);
        Assert.Single(pool.texDict);

        // also one that is cleared, or gets a picture that does not exist
        ExpectError("texturenew/none.vaskel");
        // The load fails, yet the texture shown before loses its user.
        pool.SetRawImage("texturenew/none", "kv", raw);
        LuaUtil.SetImage(row, "icons", "red");
        // The sprite is cleared on the image directly, without a call to the pool, which has to
        // notice it by itself.
        row.Sprite = null;
        Pass(42);
        Assert.Empty(pool.abDict.Keys.Concat(pool.texDict.Keys));
    }

    [Fact]
    public void A_bundle_that_was_closed_meanwhile_is_opened_again()
    {
        var image = GameObject.NewElement("a").AddComponent<Image>();
        SpritePool.instance.SetSprite("icons", "red", image);
        // The new start closes the atlas while the pool still has an entry for it.
        loader.Initialize();
        // CheckInUI comes first, since a synchronous load answers null until the manifests are
        // read.
        StepUntil(() => loader.CheckInUI(Atlas) && loader.loadUIObject(Atlas, "red", typeof(Sprite)) != null);
        SpritePool.instance.SetSprite("icons", "jade", image);
        Assert.Equal("jade", image.Sprite!.Name);
        // The reopened atlas has a single reference from the pool; the stale entry was replaced
        // and not added to.
        Assert.Equal(1, loader.uiLoader!.m_LoadedAssetBundles[Atlas].parentList["SpritePool"]);
    }

    [Fact]
    public void Texts_come_from_the_tables_of_the_language()
    {
        Localization.language = "Chinese";
        Localization.Reload();
        // A line is split at its first equals sign, so the second one stays in the text, and a
        // written \n becomes a line break. The _uam table wins over the plain one, and an unknown
        // key is returned as it is.
        Assert.Equal(
            ("你好\n世界=1", "手动", "none", "再见"),
            (
                Localization.oldDictionary["hello"],
                Localization.Get("hello", false),
                Localization.Get("none", true),
                Localization.Get("bye", true)
            )
        );
        Assert.Equal("", Localization.Get("hello", true)); // the empty entry "hello Mobile" wins over "hello"
        // Quoted fields may contain commas and doubled quotes, and a row with nothing but a key
        // does not make the load fail.
        Assert.True(
            Localization.LoadCSV(new TextAsset("t", "KEY,English,Chinese\r\nhi,\"Hello, \"\"you\"\"\",嗨\r\nlonely\r\n"u8.ToArray()))
        );
        Localization.language = "English";
        Assert.Equal("Hello, \"you\"", Localization.Get("hi", true));
        // The dictionary is static and outlives this test, so its entries are removed.
        Localization.dictionary.Clear();
        Localization.Set("", [], []);
    }
}
