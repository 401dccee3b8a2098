/*
 * Bakes poses and keys from text into clips and steps the world to watch a leg play them. The
 * constructor writes the leg, its animators and a squat. Play then adds the moves under test,
 * builds and returns a live copy, whose joints the tests measure after every step.
 */
namespace ContentBuilder.Tests;

/// <summary>Moves are baked by the builder and played by the client's animator.</summary>
public class MovesTests : ContentTest
{
    const string Foot = "body/hips/thigh/calf/foot";

    public MovesTests()
    {
        Write(
            "res/leg.vaskel/leg.figure.xml",
            """
            <figure animator="@motions:played">
              <joint name="body" carries="true"/>
              <joint name="hips" in="body" at="0,1,0"/>
              <joint name="thigh" in="hips"/>
              <joint name="calf" in="thigh" at="0,-0.5,0"/>
              <joint name="foot" in="calf" at="0,-0.5,0" bend="0,0,1"/>
              <box joint="foot"/>
            </figure>
            """
        );
        Write("res/motions.vaskel/played.animator.xml", """<animator like="graph"/>""");
        Write("res/motions.vaskel/graph.animator.xml", """<animator><layer><state name="squat"/></layer></animator>""");
        Write(
            "res/motions.vaskel/graph.moves.txt",
            """
            rig leg
            pose planted foot.at=0.1,0,0.2
                         foot.aim=0,30,0
            pose low     hips.move=0,-0.5,0 hips.turn=20,40,0
            clip squat 1 loop
            key 0   planted hips.move=0,-0.1,0
            key 0.3 planted low
            key 0.6 planted low hips.move+=0.2,0,0
            """
        );
    }

    /// <summary>
    /// The expected place is the foot's target, x 0.1 and z 0.2. The second row lowers z by 0.3 to
    /// -0.1, and the third turns the body by 90 degrees, which takes the target to x 0.2 and z
    /// -0.1.
    /// </summary>
    [Theory]
    [InlineData("", 0.1f, 0.2f)]
    [InlineData("pose planted planted foot.at+=0,0,-0.3", 0.1f, -0.1f)]
    [InlineData("pose planted planted body.turn=0,90,0", 0.2f, -0.1f)]
    public void A_planted_foot_stays_while_the_trunk_moves(string changes, float x, float z)
    {
        var leg = Play("base graph\n" + changes).Transform;
        var heights = new List<float>();
        // 70 steps of 0.017 make 1.19 seconds, so the seam of the one-second loop is tested too.
        for (int frame = 0; frame < 70; frame++)
        {
            World.Step(0.017f);
            Assert.InRange(Vector3.Distance(new(x, 0, z), leg.Find(Foot)!.Position), 0, 0.015f);
            Assert.InRange(leg.Find(Foot)!.Forward.Y, -0.03f, 0.03f);
            heights.Add(leg.Find("body/hips")!.Position.Y);
        }
        // smooth keys never swing beyond their values
        Assert.Equal(0.5f, heights.Min(), 0.005f);
        // The hips rest at height 1 and the first key lowers them by 0.1. The pose "low" lowers
        // them by 0.5.
        Assert.Equal(0.9f, heights.Max(), 0.01f);
    }

    [Fact]
    public void Two_whole_turns_between_two_keys_are_played_in_full()
    {
        var body = Play("rig leg\nclip squat 1\nkey 0\nkey 1 body.turn=0,720,0").Transform.Find("body")!;
        float turned = 0;
        for (int frame = 0; frame < 60; frame++)
        {
            var before = body.Forward;
            World.Step(0.02f);
            // The turn is summed step by step because two whole turns end where they began. A step
            // must stay below 90 degrees, where the arcsine is unambiguous; here it averages 14.4.
            turned += float.RadiansToDegrees(MathF.Asin(Vector3.Cross(before, body.Forward).Y));
        }
        Assert.Equal(720, turned, 1f);
    }

    /// <summary>
    /// Call this once in a test, since Load keeps the bundle it has opened.
    /// </summary>
    GameObject Play(string moves)
    {
        Write("res/motions.vaskel/played.moves.txt", moves);
        Build();
        return GameObject.Instantiate(Load<GameObject>("leg", "leg"));
    }
}
