using CommonLib.zlib;
using ProtoCmd;

namespace SampleServer;

/// <summary>The prepared answers for battles and purchases.</summary>
public sealed partial class GameServer
{
    const uint SiegeVideo = 12;
    const uint MostChecks = 100_000;
    const string MainBattle = "field";

    /// <summary>The folder of the files NAME.battle.txt, which are read anew for each battle.</summary>
    public string Battles { get; set; } = "content/battles";

    volatile stClientVideoData? siege;

    void AnswerBattles()
    {
        On<stChallengeNPCUserCmd>((peer, _) => Fight(MainBattle, [peer]));
        Switches.Fight += name => Fight(name, Connected());
        On<stBattleLoadCompleteUserCmd>((peer, _) => peer.Battle?.Reach("loaded"));
        On<stBattleUseSkillUserCmd>((peer, _) => peer.Battle?.Reach("skill"));
        On<stBattleQuitUserCmd>((peer, _) => peer.Battle?.Dispose());
        On<stClientVideoData>((_, m) => siege = m);
        On<stBattle2ActionListUserCmd>(
            (_, m) => Told?.Invoke($"a list of actions, {ZlibUtil.Decompress(m.data ?? [])?.Length ?? 0} bytes inflated")
        );
        On<stGetVideo>((peer, m) => SendVideo(peer, m.videoID));
        Switches.Video += id => Array.ForEach(Connected(), peer => SendVideo(peer, id));
        Switches.Check += actions => Array.ForEach(Connected(), peer => SendFailedChecks(peer, actions));
        On<stMobileChargeBeginUserCmd>(
            (peer, m) =>
                peer.Send(
                    new stMobileChargeBeginReturnUserCmd
                    {
                        objid = m.objid,
                        num = m.num,
                        price = m.price,
                        billno = "B1",
                    }
                )
        );
    }

    /// <summary>Sends a video: the last siege that a client recorded, if it has this id; else the prepared battle.</summary>
    void SendVideo(Peer peer, ulong id)
    {
        if (siege is { } kept && kept.videoID == id)
            peer.Send(
                new stVideoResponsData
                {
                    videoID = kept.videoID,
                    videoType = SiegeVideo,
                    total = 1,
                    size = kept.size,
                    data = kept.data,
                }
            );
        else if (ReadBattle(MainBattle) is { } battle)
            foreach (var part in battle.Video(id))
                peer.Send(part);
    }

    static void SendFailedChecks(Peer peer, uint actions)
    {
        foreach (var part in Records.FailedChecks(Math.Min(actions, MostChecks)))
            peer.Send(part);
    }

    /// <summary>
    /// Starts a prepared battle in place of the battles that these players are in. Returns false when the battle cannot be read.
    /// </summary>
    bool Fight(string name, Peer[] players)
    {
        if (ReadBattle(name) is not { } battle)
            return false;
        foreach (var peer in players)
        {
            peer.Battle?.Dispose();
            peer.Battle = new Playback(battle, peer.Send, Clock);
            peer.Battle.Start();
        }
        return true;
    }

    /// <summary>
    /// Reads a prepared battle; returns null when that fails. The name may come from a web request, so a path is refused.
    /// </summary>
    Battle? ReadBattle(string name)
    {
        if (!name.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-'))
            return null;
        try
        {
            return Battle.Read(Path.Combine(Battles, name + ".battle.txt"));
        }
        catch (Exception e) when (e is IOException or FormatException)
        {
            Told?.Invoke(e.Message);
            return null;
        }
    }
}
