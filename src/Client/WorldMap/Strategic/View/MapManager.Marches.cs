using kq.res;
using SLG;

// March lines by their ids, and the view that follows one.
public partial class MapManager
{
    const int FollowPeriodMs = 10;

    public Transform? marchLineParent;

    /// <summary>The bundle and name of the lines' template.</summary>
    public string linePath = "prefab/slg/marchline/lineobj.vaskel";
    public string lineName = "lineobj";

    /// <summary>How fast a line's texture scrolls, as a fraction of its marker's speed.</summary>
    public float lineMoveSpeed = 0.5f;

    /// <summary>A setting that only scripts use.</summary>
    public int marchLineTitleIndex = 2;

    readonly Dictionary<uint, MarchLine> marchLines = [];
    Pool<MarchLine>? marchLinePool;
    GameObject? lineTemplate;
    uint? followedLine;
    Vector3? followedPosition;

    /// <summary>Adds a march line and returns it; returns null when there is a line with that id already.</summary>
    public MarchLine? AddMarchLine(MarchLineInfo info)
    {
        if (marchLines.ContainsKey(info.lineId))
            return null;
        var line = GetMarchLine() ?? throw new InvalidOperationException($"there is no march line \"{lineName}\" in {linePath}");
        line.Init(info, this);
        return marchLines[info.lineId] = line;
    }

    /// <summary>Removes a march line without calling its arrival callback. A view that follows the line stops.</summary>
    public void RemoveMarchLine(uint lineId)
    {
        if (!marchLines.Remove(lineId, out var line))
            return;
        if (followedLine == lineId)
            StopMarchLineMoveCenter();
        line.Release();
        marchLinePool?.Release(line);
    }

    public MarchLine? GetMarchLine(uint lineId) => marchLines.GetValueOrDefault(lineId);

    /// <summary>Returns a line from the pool, which the view does not keep track of.</summary>
    public MarchLine? GetMarchLine()
    {
        var line = (marchLinePool ?? throw NotStarted()).Get();
        line?.Renew();
        return line;
    }

    public Transform? GetMarchLineParent() => marchLineParent;

    /// <summary>Keeps the line's marker in the centre. Does nothing while the view follows a line already.</summary>
    public void StartMarchLineMoveCenter(uint lineId)
    {
        if (followedLine != null || !marchLines.ContainsKey(lineId))
            return;
        followedLine = lineId;
        followedPosition = null;
        TimerManager2.AddTimer<uint>(0, FollowPeriodMs, FollowLine, lineId);
    }

    public void StopMarchLineMoveCenter()
    {
        followedLine = null;
        TimerManager2.DelTimer<uint>(FollowLine);
    }

    void FollowLine(uint lineId)
    {
        var position = marchLines[lineId].OnGetFromVector3();
        if (position == followedPosition)
            return;
        followedPosition = position;
        CentreOn(position.AsVector2());
    }

    MarchLine? OnNewMarchLine()
    {
        if (lineTemplate == null)
            lineTemplate = AssetLoader2.Instance?.loadUIObject(linePath, lineName, typeof(GameObject)) as GameObject;
        if (lineTemplate == null)
        {
            LoggerHelper.Error("OnNewMarchLine load error");
            return null;
        }
        var copy = GameObject.Instantiate(lineTemplate);
        AssetLoader2.Instance?.ReplaceUIShader(copy);
        UIResMonitor.Hold(copy, linePath);
        return copy.GetComponent<MarchLine>();
    }
}
