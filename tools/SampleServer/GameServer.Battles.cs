using CommonLib.zlib;
using ProtoCmd;

namespace SampleServer;

/// <summary>Battles and purchases: prepared answers too.</summary>
public sealed partial class GameServer
{
    const uint SiegeVideo = 12;

    /// <summary>The folder of "field.battle.txt", which is read anew for each battle.</summary>
    public string Battles { get; set; } = "content/battles";

    volatile stClientVideoData? siege;

    void AnswerBattles()
    {
        On<stChallengeNPCUserCmd>(
            (peer, _) =>
            {
                peer.Battle?.Dispose();
                if (ReadBattle() is not { } battle)
                    return;
                peer.Battle = new Playback(battle, peer.Send, Clock);
                peer.Battle.Start();
            }
        );
        On<stBattleLoadCompleteUserCmd>((peer, _) => peer.Battle?.Reach("loaded"));
        On<stBattleUseSkillUserCmd>((peer, _) => peer.Battle?.Reach("skill"));
        On<stBattleQuitUserCmd>((peer, _) => peer.Battle?.Dispose());
        On<stClientVideoData>((_, m) => siege = m);
        On<stBattle2ActionListUserCmd>(
            (_, m) => Told?.Invoke($"a list of actions, {ZlibUtil.Decompress(m.data ?? [])?.Length ?? 0} bytes inflated")
        );
        On<stGetVideo>(SendVideo);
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

    /// <summary>The last siege that a client recorded, else the prepared battle.</summary>
    void SendVideo(Peer peer, stGetVideo m)
    {
        if (siege is { } kept)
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
        else if (ReadBattle() is { } battle)
            foreach (var part in battle.Video(m.videoID))
                peer.Send(part);
    }

    Battle? ReadBattle()
    {
        try
        {
            return Battle.Read(Path.Combine(Battles, "field.battle.txt"));
        }
        catch (Exception e) when (e is IOException or FormatException)
        {
            Told?.Invoke(e.Message);
            return null;
        }
    }
}
