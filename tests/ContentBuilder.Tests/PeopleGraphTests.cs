namespace ContentBuilder.Tests;

/// <summary>
/// Tests the animator that all fighters of the sample content share. A state that does not end stalls the battle's scripts.
/// </summary>
public sealed class PeopleGraphTests : ContentTest
{
    const float Frame = 0.05f;
    const float Patience = 3;

    [Fact]
    public void From_every_state_and_after_every_parameter_a_model_is_back_in_its_stance_within_three_seconds()
    {
        CopyFromSample(
            "palette.txt",
            "parts/*.joints.xml",
            "figures/*",
            "res/motions/people.vaskel/*",
            "res/role/*",
            "res/weapon/*",
            "res/weapon2/*"
        );
        Build();
        string[] graphs = Directory.GetFiles(Content + "/res/motions/people.vaskel", "*.animator.xml");
        Assert.NotEmpty(graphs);
        var stuck = graphs.SelectMany(file => Stuck(Load<AnimatorController>("motions/people", Path.GetFileName(file).Split('.')[0])));
        Assert.Empty(stuck);
    }

    /// <summary>
    /// Sets each parameter in each state, side by side, and returns the cases that do not come back to "fightidle". Only flags are cleared:
    /// the game never takes a trigger or a number back.
    /// </summary>
    static List<string> Stuck(AnimatorController graph)
    {
        var cases = (
            from state in graph.Layers[0].States
            from parameter in graph.Parameters
            select (State: state.Name, Parameter: parameter, Animator: Start(graph, state.Name))
        ).ToList();
        World.Step(Frame);
        foreach (var (_, parameter, animator) in cases)
        {
            animator.SetInt(parameter.Name, 1);
            // the triggers "tattack" and "tskill" need a number in "attack" or "skill"
            if (parameter.Name is "tattack" or "tskill")
                animator.SetInt(parameter.Name[1..], 2);
        }
        World.Step(Frame);
        foreach (var (_, parameter, animator) in cases)
            if (parameter is { Kind: ParameterKind.Bool, Name: not "break" })
                animator.SetBool(parameter.Name, false);

        for (float time = 0; time < Patience; time += Frame)
        {
            World.Step(Frame);
            cases.RemoveAll(each => each.Animator.CurrentState().IsName("fightidle") && !each.Animator.InTransition());
        }
        Array.ForEach([.. Scenes.Roots], EngineObject.DestroyImmediate);
        return cases.ConvertAll(each => $"{graph.Name}: {each.Parameter.Name} in {each.State}");
    }

    static Animator Start(AnimatorController graph, string state)
    {
        var animator = new GameObject(state).AddComponent<Animator>();
        animator.Controller = graph;
        animator.Play(state);
        return animator;
    }

    void CopyFromSample(params string[] patterns)
    {
        string root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "GameClient.slnx")))
            root = Path.GetDirectoryName(root) ?? throw new DirectoryNotFoundException("the tests do not lie below the sources");
        string sample = Path.Combine(root, "content");
        foreach (string file in patterns.SelectMany(pattern => Directory.GetFiles(sample, pattern, SearchOption.AllDirectories)))
            Write(Path.GetRelativePath(sample, file), File.ReadAllText(file));
    }
}
