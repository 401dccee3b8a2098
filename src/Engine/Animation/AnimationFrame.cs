/*
 * Keeps the list of enabled animation components, which Animator and ClipPlayer join in OnEnabled
 * and leave in OnDisabled, and steps them once per Run.
 */
namespace Engine;

/// <summary>Advances all animators and clip players: state behaviours and clip events fire here, and joints are final afterwards.</summary>
internal static class AnimationFrame
{
    static readonly List<Component> players = [];

    public static void Add(Component player) => players.Add(player);

    public static void Remove(Component player) => players.Remove(player);

    public static void Run()
    {
        // Walks a copy, since a callback fired by Advance may enable or disable players and so
        // change the list in mid-loop.
        var all = Scratch<Component>.Rent();
        all.AddRange(players);
        foreach (var player in all)
        {
            if (!player.IsLive || player.IsDestroyPending)
                continue;
            try
            {
                if (player is Animator a)
                    a.Advance((a.UnscaledTime ? Time.UnscaledDelta : Time.Delta) * a.Speed);
                else
                    ((ClipPlayer)player).Advance(Time.Delta);
            }
            catch (Exception e)
            {
                // Caught per player, so that one failure doesn't keep the rest from advancing.
                Failures.Report(player, "animation", e);
            }
        }
        Scratch<Component>.Return(all);
    }

    public static void Reset() => players.Clear();
}
