/*
 * Drives reports, web fetches, notice pictures and head icons from Lua code against a local
 * FileServer. The scripts set up in the constructor turn whatever comes back into short texts in
 * the Lua table answers, and Ask runs code, waits for the wanted number of texts and returns them
 * joined. Announce and OfferIcon put on the server what the two picture loaders look for.
 * AddLoaders drops the loaders and their memory, which leaves the files on the disk to be tested.
 * A picture is recognised by its width, so the width in an answer tells which version arrived.
 */
using System.Text;
using System.Text.Json.Nodes;
using Client.Tests.Script;
using Engine;
using SkiaSharp;
using Xunit;

/// <summary>Reports, fetches, notice pictures and head icons, as scripts ask for them.</summary>
public sealed class WebTests : ScriptTest
{
    /// <summary>
    /// Holds characters with a meaning in web queries and in JSON, a line break and a letter
    /// outside ASCII, so a missing escape changes the text that is read back.
    /// </summary>
    const string Awkward = "a&b=c+\"d\"\\\n林";
    const string Lookup = "get_head_img.php";

    readonly FileServer server = new();
    readonly List<(string Name, object?[] Arguments)> hostCalls = [];

    public WebTests()
    {
        GameConfig.srvListUrl = GameConfig.platformReportUrl = server.Address;
        GameConfig.handIconReportUrl = GameConfig.RobothandIconReportUrl = server.Address + "/";
        SDKFactory.Reset();
        Host.Activity = new ListeningHost(hostCalls);
        // An icon answer reads "7 3 true": the user, the width of the picture or "none", and
        // whether it succeeded; "npc" stands where no user is given. Notices answer "none", or
        // "pictures" followed by a name and width for each one shown.
        Do(
            """
            answers = {}
            function answer(...) answers[#answers + 1] = table.concat({ ... }, " ") end
            function icon(id, force, zone)
              LuaMessenger.Broadcast("get_handicon", { { userid = id, zone = zone or "1", myid = 9, force = force, callback = seen } })
            end
            function seen(id, zone, picture, sprite, ok) answer(id or "npc", picture and picture.Width or "none", ok) end
            LuaMessenger.AddListener("NOTHAS_ADVERTISEMENT_VIEW", function() answer "none" end)
            LuaMessenger.AddListener("display.texture", function(list)
              local names = {}
              for i, info in ipairs(list:ToTable()) do names[i] = info.name .. ":" .. info.descImages.Width end
              answer("pictures", unpack(names))
            end)
            """
        );
        AddLoaders();
    }

    public override void Dispose()
    {
        server.Dispose();
        SDKFactory.Reset();
        Host.Activity = null;
        base.Dispose();
    }

    [Fact]
    public void Records_are_JSON_that_reads_back_whatever_a_name_holds()
    {
        var player = new PlayerController();
        // The amount is larger than a 32-bit integer holds (2,147,483,647), so it must travel
        // without being narrowed to one.
        Do(
            """LuaMessenger.Broadcast("bi.report.economy.data", { { currency = 'a&b=c+"d"\\\n林', amount = 30000000000, roleLevel = 12 } })"""
        );
        string economy = (string)hostCalls.Single(call => call.Name == "SdkSendBIData").Arguments[1]!;
        // The currency named by the script lands under "family", while "currency" is always "yb"
        // here. The missing value becomes an empty text, and the line break is written as an
        // escape.
        Assert.StartsWith("""{"currency":"yb","family":"a&b=c+\"d\"\\\u000a林","amount":"30000000000","value":"",""", economy);
        Assert.Equal(Awkward, (string?)JsonNode.Parse(economy)!["family"]);
        Assert.EndsWith(",user_level:12", (string?)JsonNode.Parse(economy)!["extra"]);

        Do(
            """LuaMessenger.Broadcast("bi.action.event.data", { { action_type = "ACTION_CREATE_ROLE", action_roleLevel = 1, action_nowtime = 77 } })"""
        );
        var milestone = hostCalls.Single(call => call.Name.StartsWith("SdkUpExternData"));
        Assert.Equal(("SdkUpExternDataCreateRole", "1", "77"), (milestone.Name, milestone.Arguments[2], milestone.Arguments[8]));

        server.Files["rpt/regchar"] = [];
        // The server fails the first request for this path, so a report that arrives has been sent
        // again: two posts for one call.
        server.MissOnce = "rpt/regchar";
        var posting = player.PlatformGameCreateReprot("1", "雁回关", "7", Awkward);
        StepUntil(() => posting.IsCompleted);
        Assert.Equal(2, server.Posted.Count);
        var report = JsonNode.Parse(server.Posted.Last().body)!.AsObject();
        // Also fixes the order of the fields, which comparing them by name would not.
        Assert.Equal("appid openid pf zoneid zonename roleid rolename", string.Join(' ', report.Select(pair => pair.Key)));
        Assert.Equal(Awkward, (string?)report["rolename"]);
    }

    [Fact]
    public void A_fetch_ends_in_the_one_callback_that_fits()
    {
        ExpectError("404", "no answer in time", "no picture", "only http and https", "from the script");
        // Takes the connection but never reads or answers, so only a time limit can end the fetch.
        // Port 0 asks the system for a free one.
        using var silent = new System.Net.Sockets.TcpListener(System.Net.IPAddress.Loopback, 0);
        silent.Start();
        server.Files["text"] = "你好"u8.ToArray();
        server.Files["a.png"] = Picture(3);
        Do(
            "function failed(text) answer('failed', text:sub(1, 5)) end  function picture(text, p) answer(p and text .. p.Width or 'no picture') end"
        );
        // The callback throws after it has answered. It must not be called a second time with the
        // error, which would show as another answer.
        Assert.Equal("你好", Ask($"WWWUtil.GetUrl('{server.Address}/text', function(text) answer(text) error 'from the script' end)"));
        Assert.Equal("failed error", Ask($"WWWUtil.GetUrl('{server.Address}/none', answer, 5, failed)"));
        Assert.Equal("failed error", Ask($"WWWUtil.GetUrl('http://{silent.LocalEndpoint}/', answer, 0, failed)"));
        // Only one callback is given here, and it receives the error text in place of a result.
        Assert.Equal("failed error", Ask("WWWUtil.GetUrl('file:///etc/passwd', failed)"));
        // Removes the object that runs the fetches, so the next request has to manage without the
        // old one.
        EngineObject.DestroyImmediate(GameObject.Find("wwwrunner"));
        Assert.Equal("ok3", Ask($"WWWUtil.GetUrlTexture('{server.Address}/a.png', picture)"));
        Assert.Equal("no picture", Ask($"WWWUtil.GetUrlTexture('{server.Address}/text', picture)"));
    }

    [Fact]
    public void Notice_pictures_come_from_the_cache_the_second_time_and_never_under_a_wrong_address()
    {
        Announce("x/ad_1.png", 3);
        Assert.Equal("pictures ad_1:3", AskNotices());
        // The index keeps the full address behind the file name, which is what tells two pictures
        // called ad_1.png apart.
        Assert.Equal($"{server.Address}/x/ad_1.png@", File.ReadAllText(Writable + "/Activity/FileNams.txt"));
        AddLoaders();
        Assert.Equal("pictures ad_1:3", AskNotices());
        Assert.Single(server.Asked, "x/ad_1.png");

        // Same file name in another folder: the cached picture must not be shown for it, nor this
        // one when the first address returns.
        Announce("y/ad_1.png", 4);
        Assert.Equal("pictures ad_1:4", AskNotices());
        Announce("x/ad_1.png", 3);
        Assert.Equal("pictures ad_1:3", AskNotices());

        File.Delete(Writable + "/Activity/imgad_1.png");
        // The player has switched this notice off. The list comes back empty, yet the deleted file
        // is fetched again.
        Prefs.SetInt("nottips_ad_1", 1);
        Assert.Equal("pictures", AskNotices());
        Assert.True(File.Exists(Writable + "/Activity/imgad_1.png"));
    }

    /// <summary>
    /// A row names the fault, the path it strikes, the answer for notices and the answer for an
    /// icon. A fault in the count gives "none", one in a later step gives an empty list of
    /// pictures. Faults in the notice lookups leave the icon alone and the other way round, while
    /// p.png serves both and so fails both.
    /// </summary>
    [Theory]
    [InlineData("away", "", "none", "7 none false")]
    [InlineData("no JSON", "getimgnu.php", "none", "7 3 true")]
    [InlineData("half a pair", "getimgnu.php", "none", "7 3 true")]
    [InlineData("no JSON", "getimg2.php", "pictures", "7 3 true")]
    [InlineData("half a pair", "getimg2.php", "pictures", "7 3 true")]
    [InlineData("no JSON", Lookup, "pictures p:3", "7 none false")]
    [InlineData("half a pair", Lookup, "pictures p:3", "7 none false")]
    [InlineData("cut", Lookup, "pictures p:3", "7 none false")]
    [InlineData("cut", "p.png", "pictures", "7 none false")]
    [InlineData("missing", "p.png", "pictures", "7 none false")]
    [InlineData("no cache", "", "pictures p:3", "7 3 true")]
    public void Whatever_fails_every_waiting_script_gets_one_answer(string fault, string path, string notices, string icon)
    {
        // Which of these lines appear depends on the row, so they are allowed here and not
        // demanded.
        AllowError("OnGetTextureNum", "guanggao img error", "load headicon error", "unload img url", "picture cache");
        Announce("p.png", 3);
        OfferIcon("p.png", "1", 3);
        server.Away = fault == "away";
        server.Cut = fault == "cut" ? path : null;
        // The text is valid JSON but no object, so a reader that goes straight for a field would
        // stumble over it.
        if (fault == "no JSON")
            server.Files[path] = "false"u8.ToArray();
        // The escape is half of a surrogate pair: it passes as JSON syntax but cannot be turned
        // into a text.
        if (fault == "half a pair")
        {
            ExpectError("is damaged JSON");
            server.Files[path] = """{"IMG_PATH":"\ud800","nu":"\ud800"}"""u8.ToArray();
        }
        if (fault == "missing")
            server.Files.TryRemove(path, out _);
        // Folders stand where the two picture files should go, so writing them fails. The pictures
        // must be shown all the same.
        if (fault == "no cache")
        {
            Directory.CreateDirectory(Writable + "/Activity/imgp.png");
            Directory.CreateDirectory(Folder + "/headIcon/img/p.png");
        }
        Assert.Equal(notices, AskNotices());
        // Both requests are made before the first is answered, and each needs an answer of its
        // own.
        Assert.Equal($"{icon}, {icon}", Ask("icon(7, false) icon(7, false)", 2));
    }

    [Fact]
    public void An_icon_is_as_new_as_its_last_lookup_says()
    {
        ExpectError("unload img url", "from the script");
        OfferIcon("up/7.png", "1", 3);
        Assert.Equal("7 3 true", Ask("icon(7, false)"));
        // The server now has a newer picture, but the last lookup is recent and the request is not
        // forced, so the old one is still right.
        OfferIcon("up/7.png", "2", 4);
        Assert.Equal("7 3 true", Ask("icon(7, false)"));
        Assert.Equal("7 4 true", Ask("icon(7, false, '2')")); // another zone's player

        // the download of the new picture fails, which must not count as having the picture
        server.Files.TryRemove("up/7.png", out _);
        // Lets the lookup grow old. The new lookup announces version 2, its download fails, and
        // the script gets the old picture with false.
        Pass(HandIconLoader.UPDATE_TIME_MAX, 0.25f);
        Assert.Equal("7 3 false", Ask("icon(7, false)"));
        OfferIcon("up/7.png", "2", 4);
        Assert.Equal("7 4 true", Ask("icon(7, true)"));

        AddLoaders();
        server.Asked.Clear();
        // The first of two callers for the same icon throws in its callback; the second must still
        // get its answer.
        string failing =
            "LuaMessenger.Broadcast('get_handicon', { { userid = 7, zone = 1, myid = 9, force = true, callback = function() error 'from the script' end } })";
        Assert.Equal("7 4 true", Ask(failing + " icon(7, true)"));
        // After the restart the forced lookup reports the version already on the disk, so the
        // picture itself is not fetched again.
        Assert.DoesNotContain("up/7.png", server.Asked);

        server.Files["head_img/roboot_img/7.png"] = Picture(5);
        Assert.Equal("npc 5 true", Ask("LuaMessenger.Broadcast('get_handicon_npc', { { userid = 7, callback = seen } })"));
        AddLoaders();
        Assert.Equal("npc 5 true", Ask("LuaMessenger.Broadcast('get_handicon_npc', { { userid = 7, callback = seen } })"));
        // The player's icon and this one are both stored as 7.png, so the index holds a single
        // entry for that name: the later one, with its version left empty.
        Assert.Equal("head_img/roboot_img/7.png,7.png,\n", File.ReadAllText(Folder + "/headIcon/FileNams.txt"));
    }

    /// <summary>
    /// One broken picture is asked for by three callers: the notices, the icon loader and a plain
    /// fetch. That gives three error lines, and no file may stay behind.
    /// </summary>
    [Theory]
    [InlineData("wide", "8193 x 2 pixels")]
    [InlineData("high", "2 x 8193 pixels")]
    [InlineData("long file", "too long")]
    [InlineData("icon file", "no picture")]
    [InlineData("damaged", "cut off")]
    [InlineData("empty notes", "200001 notes")]
    public void A_refused_picture_costs_each_caller_one_line_and_is_not_kept(string fault, string named)
    {
        ExpectError(named);
        Announce("p.png", 3);
        OfferIcon("p.png", "1", 3);
        // 8193 is one pixel over the 8192 that another test accepts. The long file and the icon
        // file both contain a good picture, so they are refused for their size and their format.
        // The damaged one lacks its last 40 bytes.
        server.Files["p.png"] = fault switch
        {
            "wide" => Picture(8193),
            "high" => new Texture2D(2, 8193).EncodeJpeg(),
            "long file" => [.. Picture(3), .. new byte[16 << 20]],
            "icon file" => [0, 0, 1, 0, 1, 0, 3, 2, 0, 0, 1, 0, 32, 0, (byte)Picture(3).Length, 0, 0, 0, 22, 0, 0, 0, .. Picture(3)],
            "empty notes" => WithEmptyNotes(new Texture2D(3, 2).EncodeJpeg(), 200_000),
            _ => Picture(300)[..^40],
        };
        Assert.Equal("pictures", AskNotices());
        Assert.Equal("7 none false", Ask("icon(7, false)"));
        Assert.Equal("nil", Ask($"WWWUtil.GetUrlTexture('{server.Address}/p.png', function(_, p) answer(tostring(p)) end)"));
        Assert.Equal(3, Errors.Count);
        // The pattern finds both names under which the caches would keep it, p.png and imgp.png.
        Assert.Empty(Directory.GetFiles(Folder, "*p.png", SearchOption.AllDirectories));
    }

    [Fact]
    public void Icons_on_the_disk_are_replaced_and_the_least_recently_used_go()
    {
        string folder = Folder + "/headIcon/img/";
        Directory.CreateDirectory(folder);
        string index = "";
        // Three such files are already over the limit, since each is a third of it plus one byte.
        // Two of them and a small new icon fit, so two of the four must go.
        foreach (string name in (string[])["oldest", "older", "newer", "unlisted"])
        {
            // The file is closed before its access time is set, so that the open handle cannot
            // touch it again.
            using (var file = File.Create(folder + name))
                file.SetLength(PictureCache.MOST_BYTES / 3 + 1);
            File.SetLastAccessTimeUtc(
                folder + name,
                DateTime.UtcNow.AddDays(
                    name == "newer" ? -1
                    : name == "older" ? -2
                    : -3
                )
            );
            // The index and the folder disagree on purpose: "unlisted" has a file but no entry,
            // and "gone" further down has an entry but no file.
            index += name == "unlisted" ? "" : $"?{name},{name},1\n";
        }
        File.WriteAllText(Folder + "/headIcon/FileNams.txt", index + "?gone,gone,1\n");

        OfferIcon("up/1.png", "1", 3);
        // Puts 300 KB behind the picture. The check on the stored file shows that only the picture
        // is kept.
        server.Files["up/1.png"] = [.. Picture(3), .. new byte[300 << 10]];
        Assert.Equal("7 3 true", Ask("icon(7, false)"));
        Assert.Equal(["1.png", "newer", "older"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Assert.True(new FileInfo(folder + "1.png").Length < 1000); // not what hung behind the picture
        // The same player now has another picture, so 1.png is replaced by 2.png and does not
        // count as one more file.
        OfferIcon("up/2.png", "2", 4);
        Assert.Equal("7 4 true", Ask("icon(7, true)"));
        Assert.Equal(["2.png", "newer", "older"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());

        AddLoaders();
        Assert.Equal("7 4 true", Ask("icon(7, true)"));
        // One line each for 2.png, newer and older: entries without a file have been dropped.
        Assert.Equal(3, File.ReadLines(Folder + "/headIcon/FileNams.txt").Count());
    }

    [Fact]
    public void The_icon_asked_for_last_comes_first_and_notices_are_fetched_once_however_often_they_are_asked_for()
    {
        OfferIcon("p.png", "1", 3);
        Announce("p.png", 3);
        string order = Ask(
            """
            for id = 1, 5 do
              local request = { userid = id, zone = 1, myid = 9, force = false, callback = function(id) answer(tostring(id)) end }
              LuaMessenger.Broadcast('get_handicon', { request })
            end
            """,
            5
        );
        // The first request starts at once; the others wait and are then taken newest first.
        Assert.Equal("1, 5, 4, 3, 2", order);

        server.Asked.Clear();
        // Eight requests in one go share one fetch and also lead to one event, as a second would
        // show up in the answer.
        Assert.Equal("pictures p:3", Ask("for i = 1, 8 do LuaMessenger.Broadcast('texture.loader.lua', { { zone = 1 } }) end"));
        Assert.Single(server.Asked, name => name.StartsWith("getimgnu.php"));
    }

    [Fact]
    public void A_photo_is_kept_shrunk_as_an_icon_and_whole_as_a_notice()
    {
        // The width is the largest one accepted. As an icon it shrinks by 16, from 8192 x 1024 to
        // 512 x 64.
        using var photo = new SKBitmap(8192, 1024);
        photo.Erase(SKColors.Empty);
        photo.Erase(SKColors.Red, new SKRectI(0, 0, 8192, 504)); // the edge falls inside a pixel of the icon
        Announce("p.png", 3);
        OfferIcon("p.png", "1", 3);
        server.Files["p.png"] = photo.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        Assert.Equal("pictures p:8192", AskNotices());
        Assert.Equal("7 512 true", Ask("icon(7, false)"));

        var kept = Texture2D.Decode(File.ReadAllBytes(Folder + "/headIcon/img/p.png"))!;
        Assert.Equal((512, 64), (kept.Width, kept.Height));
        // GetPixel counts rows from the bottom, so 63 is the top row and 0 the last. The red part
        // covers 504 / 16 = 31.5 rows of the icon, which puts the half-covered row at 63 - 31 =
        // 32.
        Assert.Equal(new Color(1, 0, 0), kept.GetPixel(9, 63));
        Assert.Equal(0, kept.GetPixel(9, 0).A);
        // Half of the pixel is transparent black. Its alpha drops to about 0.5 but the red stays
        // full; averaging the colour without regard to alpha would darken it to 0.5.
        Assert.Equal(1, kept.GetPixel(9, 32).R, 0.02);
        Assert.Equal(0.5, kept.GetPixel(9, 32).A, 0.1);
    }

    [Fact]
    public void A_silent_server_holds_up_no_other_picture_and_long_files_all_get_their_turn()
    {
        AllowError("/silent error");
        using var silent = new System.Net.Sockets.TcpListener(System.Net.IPAddress.Loopback, 0);
        silent.Start();
        server.Files["long.png"] = [.. Picture(3), .. new byte[1 << 20]];
        // The fetches that will hang are started first, so they would block the others if they
        // held all the places. Waiting for 20 answers and finding only "ok" shows that the good
        // ones overtook them.
        string answers = Ask(
            $"""
            function picture(text) answer(text) end
            for i = 1, 20 do WWWUtil.GetUrlTexture('http://{silent.LocalEndpoint}/silent', picture) end
            for i = 1, 20 do WWWUtil.GetUrlTexture('{server.Address}/long.png', picture) end
            """,
            20
        );
        Assert.Equal(Enumerable.Repeat("ok", 20), answers.Split(", "));
    }

    [Fact]
    public void The_icons_of_a_crowd_leave_the_memory_and_come_back_from_the_disk()
    {
        // At four bytes a pixel an icon of 512 x 512 takes 1 MiB, so the crowd comes to 140 MiB
        // once decoded.
        const int Crowd = 140;
        byte[] face = new Texture2D(512, 512).EncodePng();
        for (int id = 1; id <= Crowd; id++)
            server.Files[$"head_img/roboot_img/{id}.png"] = face;
        Do(
            """
            function npc(id, callback) LuaMessenger.Broadcast("get_handicon_npc", { { userid = id, callback = callback or seen } }) end
            function answeredAtOnce(id) answers = {} npc(id) return #answers == 1 end
            """
        );
        // The script keeps this picture in a global, so that it can be checked after the loader
        // has let go of its own.
        Ask("npc(1, function(_, _, picture) first = picture answer 'first' end)");
        Ask($"for id = 2, {Crowd - 1} do npc(id) end", Crowd - 2);
        // Asked for separately so that it is certainly the latest, and must therefore still be in
        // memory: the check after it wants the answer within the call itself.
        Ask($"npc({Crowd})");
        Assert.Equal("true", Do($"return tostring(answeredAtOnce({Crowd}))"));
        Assert.Equal("512", Do("return first.Width")); // a script that kept its icon still has it

        // With the server gone, the first icon can only come from the disk. The assertion inside
        // the script rules out that it had stayed in memory.
        server.Away = true;
        Assert.Equal("npc 512 true", Ask("assert(not answeredAtOnce(1))"));
    }

    /// <summary>
    /// 2000000000 fits a 32-bit integer and 30000000000 does not; both are turned down before a
    /// picture is shown. With 100 large pictures the run stops after four, which at 4096 x 4096 and
    /// four bytes a pixel are 256 MiB.
    /// </summary>
    [Theory]
    [InlineData("2000000000", 3, "none", "2000000000 pictures")]
    [InlineData("30000000000", 3, "none", "30000000000 pictures")]
    [InlineData("100", 4096, "pictures p:4096 p:4096 p:4096 p:4096", "4 of 100 pictures")]
    public void An_absurd_run_of_notices_ends_with_one_line(string count, int side, string notices, string named)
    {
        ExpectError(named);
        Announce("p.png", 3);
        // Replaces the count set by Announce, this time as a bare number; there it is a text.
        server.Files["getimgnu.php"] = Encoding.UTF8.GetBytes($$"""{"nu":{{count}}}""");
        // One even grey at low quality gives a small file, so it is the decoded size that counts
        // and not the length of the download.
        using var grey = new SKBitmap(side, side, SKColorType.Gray8, SKAlphaType.Opaque);
        grey.Erase(SKColors.Gray);
        server.Files["p.png"] = grey.Encode(SKEncodedImageFormat.Jpeg, 10).ToArray();
        Assert.Equal(notices, AskNotices());
        Assert.Single(Errors);
    }

    static byte[] Picture(int width) => new Texture2D(width, 2).EncodePng();

    /// <summary>
    /// Puts the empty notes right behind the first two bytes, which have to stay in front for the
    /// file to count as a JPEG. At four bytes a note, 200,000 of them add 800,000 bytes.
    /// </summary>
    static byte[] WithEmptyNotes(byte[] jpeg, int count) =>
        [.. jpeg[..2], .. Enumerable.Repeat<byte[]>([0xFF, 0xE1, 0, 2], count).SelectMany(note => note), .. jpeg[2..]];

    /// <summary>Makes the picture loaders anew, as after a restart: only the cache on the disk is left.</summary>
    static void AddLoaders()
    {
        // Removes the old object at once and not at the end of the frame, so that old and new
        // loaders never answer the same request.
        EngineObject.DestroyImmediate(GameObject.Find("loaders"));
        var loaders = new GameObject("loaders");
        loaders.AddComponent<ActivityTextureLoader>();
        loaders.AddComponent<HandIconLoader>();
        World.Step(0.01f);
    }

    /// <summary>
    /// Sets up the three things a notice needs: the count, the address of the picture and the
    /// picture. A test that wants a fault changes one of them afterwards.
    /// </summary>
    void Announce(string path, int width)
    {
        server.Files["getimgnu.php"] = """{"nu":"1"}"""u8.ToArray();
        server.Files["getimg2.php"] = Encoding.UTF8.GetBytes($$"""{"src":"{{server.Address}}/{{path}}"}""");
        server.Files[path] = Picture(width);
    }

    /// <summary>
    /// The one lookup answer serves whichever user is asked for. The version goes in without
    /// quotes, as a number, and the loader has to join host and path to get the address.
    /// </summary>
    void OfferIcon(string path, string updated, int width)
    {
        server.Files[Lookup] = Encoding.UTF8.GetBytes(
            $$"""{"IMG_PATH":"{{path}}","HTPHOST":"{{server.Address}}/","UPDATE_TIME":{{updated}}}"""
        );
        server.Files[path] = Picture(width);
    }

    string AskNotices() => Ask("LuaMessenger.Broadcast('texture.loader.lua', { { zone = 1 } })");

    /// <summary>Runs the code and returns the answers that the scripts get.</summary>
    string Ask(string code, int count = 1)
    {
        // Empties the list first, so only answers to this code are counted.
        Do("answers = {} " + code);
        StepUntil(() => int.Parse(Do("return #answers")) >= count, "no answer");
        // Gives surplus answers time to arrive, so that a callback called twice shows in the
        // result.
        Pass(0.2f);
        return Do("return table.concat(answers, ', ')");
    }

    /// <summary>
    /// Notes a call and then lets a DesktopHost without settings answer it, so the code under test
    /// gets the usual results.
    /// </summary>
    sealed class ListeningHost(List<(string, object?[])> calls) : IHostActivity
    {
        readonly DesktopHost desktop = new([]);

        public object? Call(string name, object?[] args)
        {
            calls.Add((name, args));
            return desktop.Call(name, args);
        }
    }
}
