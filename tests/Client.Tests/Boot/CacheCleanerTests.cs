/*
 * Checks that GameCacheFile empties the folders a script lists, over several frames, and stays
 * inside the places it may touch. The one test builds a small tree with a link that leads out of
 * it, then sends four requests to the same host. The requests share static state, so their order
 * matters: the second is sent while the first still runs. Progress is read back from Lua globals
 * and from the "cleanDB" message.
 */
using Engine;
using Scripting;
using Xunit;

public sealed class CacheCleanerTests : GameTest
{
    [Fact]
    public void Listed_folders_are_emptied_an_item_a_frame_and_nothing_outside_is_touched()
    {
        ExpectError("not below the writable root: ../outside", "the progress panel is gone");
        string root = FileUtilNew.GetPersisitPath();
        string outside = Folders.Persistent + "/outside";
        foreach (string file in new[] { "a/x", "a/s/c", "a/s/t/d", "b", "keep/k" })
            Write(root + "/" + file);
        Write(outside + "/safe");
        // Emptying "a" has to remove the link itself. Following it would delete the file "safe",
        // which is checked near the end.
        Directory.CreateSymbolicLink(root + "/a/link", outside);

        int cleaned = 0;
        Messenger.AddListener("cleanDB", () => cleaned++);
        var host = new GameObject("host").AddComponent<Timer1Runner>();
        var scripts = host.GameObject.AddComponent<LuaManager>().luaState!;
        // The total of 5 counts the entries of the list, including the repeated, the refused and
        // the missing one. The error thrown at the second entry must not keep entries 3 to 5 or
        // callback_end from running.
        var request = (LuaTableRef)
            scripts.Run(
                """
                steps = {}
                return { deletefilelist = {"a", "b", "a", "../outside", "none"}, waitspacetime = 0,
                  callback_running = function(name, current, total)
                    steps[#steps + 1] = current .. "/" .. total
                    if current == 2 then error("the progress panel is gone") end
                  end,
                  callback_end = function() ended = true end }
                """,
                "=test"
            )![0]!;
        GameCacheFile.ClearCacheFile(host, request);
        Assert.True(GameCacheFile.IsRun);
        // the next request waits for its turn, and changes nothing before
        GameCacheFile.ClearCacheFile(
            host,
            (LuaTableRef)
                scripts.Run("return { deletefilelist = {'keep'}, test = true, callback_end = function() endedNext = ended end }", "=test")![
                    0
                ]!
        );
        for (int i = 0; i < 10; i++)
            World.Step(0.01f);
        Assert.Equal((2, 0), (cleaned, GameCacheFile.State));
        Assert.Equal(true, scripts.Run("return endedNext", "=test")![0]);
        Assert.Equal("1/5 2/5 3/5 4/5 5/5 true", scripts.Run("return table.concat(steps, ' ') .. ' ' .. tostring(ended)", "=test")![0]);
        Assert.Equal(
            ["a", "keep"],
            Directory.GetFileSystemEntries(root).Select(Path.GetFileName).Where(name => name is "a" or "b" or "keep").Order()
        );
        // A listed folder stays and loses its contents, while the listed file "b" is gone.
        Assert.Empty(Directory.GetFileSystemEntries(root + "/a"));

        GameCacheFile.ClearCacheFile(host, (LuaTableRef)scripts.Run("return { deletefilelist = { '' }, test = false }", "=test")![0]!);
        StepUntil(() => cleaned == 3);
        // "keep" goes now, though it had survived the request with test = true.
        Assert.False(Directory.Exists(root + "/keep"));
        Assert.True(File.Exists(outside + "/safe"));

        // This folder is outside the writable root and is given by its full path, yet it is
        // emptied, unlike "../outside" above.
        string icons = Folders.Persistent + "/headIcon/img";
        Write(icons + "/1.png");
        GameCacheFile.ClearCacheFile(host, (LuaTableRef)scripts.Run($"return {{ deletefilelist = {{ '{icons}' }} }}", "=test")![0]!);
        StepUntil(() => cleaned == 4);
        Assert.Empty(Directory.GetFileSystemEntries(icons));
    }

    static void Write(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, "");
    }
}
