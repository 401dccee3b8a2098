/*
 * Gives Lua scripts an object whose position can be set as three floats or as one vector, beside a
 * speed.
 */
using Scripting;

namespace Bench.Quick;

[LuaVisible("BenchUnit")]
public class BenchUnit : HostObject
{
    private System.Numerics.Vector3 position;
    public float Speed { get; set; }

    public void MoveTo(float x, float y, float z) => position = new(x, y, z);

    public void SetPosition(System.Numerics.Vector3 position) => this.position = position;

    public System.Numerics.Vector3 GetPosition() => position;
}
