using System.Numerics;
using Client.Tests.UI;
using Engine;

/// <summary>Panels whose scripts write down every hook that they hear, as "object.hook(arguments)".</summary>
public abstract class WidgetTest : PanelTest
{
    /// <summary>The script component of a part, which its owner wakes.</summary>
    protected const string Script = """<LuaBehaviour luaFile="Part" singleton="false" instantiate="false"/>""";

    /// <summary>The script component of a panel, which wakes by itself.</summary>
    protected const string PanelScript = """<LuaBehaviour luaFile="Part" singleton="false"/>""";

    protected WidgetTest(params (string Path, string Content)[] templates)
        : base(templates) =>
        Do(
            """
            answers = { CheckAni = true }
            function note(what) return function(...)
              local args = {}
              for i = 1, select("#", ...) do
                local value = select(i, ...)
                if type(value) ~= "userdata" and value ~= nil then args[#args + 1] = tostring(value) end
              end
              calls[#calls + 1] = what .. "(" .. table.concat(args, ",") .. ")"
            end end
            Part = {}
            function Part.New()
              local part = {}
              for hook in ([[OnTabOn OnTabOff OnTabCurOn OnTabCurOff OnClickLockTog OnTweenOn OnTweenOff TweenOnFinish TweenOffFinish SetBtnVisible]]):gmatch("%a+") do
                part[hook] = function(self, ...) note(self.gameObject.Name:gsub("%(Clone%)", "") .. "." .. hook)(...) end
              end
              function part.CheckAni() return answers.CheckAni end
              function part.OnCanDrag() return answers.OnCanDrag end
              return part
            end
            package.preload.Part = function() return true end
            """
        );

    /// <summary>Puts a copy of a template on the interface root; the copy starts in the next frame.</summary>
    protected GameObject Put(string name)
    {
        var copy = loader.LoadUI($"prefab/{name.ToLowerInvariant()}.vaskel", name, typeof(GameObject))!;
        copy.Transform.SetParent(root, false);
        return copy;
    }

    protected static void Frames(int count)
    {
        while (count-- > 0)
            World.Step(1 / 30f);
    }

    /// <summary>Presses on the middle of the element, moves in four steps, and releases.</summary>
    protected static void Drag(Component element, float dx, float dy)
    {
        var rect = element.GameObject.Rect!;
        var middle = rect.TransformPoint(new Vector3(rect.Rect.Center, 0));
        var from = new Vector2(middle.X, middle.Y);
        var way = new Vector2(dx, dy);
        PushedInput.Move(from);
        Frames(1);
        PushedInput.Button(from, true);
        for (int i = 0; i <= 4; i++)
        {
            Frames(1);
            PushedInput.Move(from + way * i / 4);
        }
        Frames(1);
        PushedInput.Button(from + way, false);
        Frames(1);
    }

    protected static string ChildNames(Component parent) =>
        string.Join(' ', Enumerable.Range(0, parent.Transform.ChildCount).Select(i => parent.Transform.GetChild(i).Name));
}
