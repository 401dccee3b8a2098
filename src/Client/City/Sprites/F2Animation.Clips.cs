// Where the frames and clips come from: an asset, the names of the sprites, or a script.
public partial class F2Animation
{
    const string Attack = "attack";

    /// <summary>The number of digits that count the frames at the end of a sprite's name.</summary>
    const int FrameDigits = 4;

    /// <summary>The raw frames. Nothing plays without at least two, also when <see cref="anisScrObj"/> has frames of its own.</summary>
    [Authored]
    public Sprite?[] sprites = [];

    [Authored]
    public F2AniInfoScriptable? anisScrObj;

    /// <summary>An asset that is kept for scripts; nothing here reads it.</summary>
    [Authored]
    public EngineObject? aniConfig;

    /// <summary>Clip names. The first is the word by which attack clips are known in the names of sprites.</summary>
    [Authored]
    public string[] aniNames = [Attack, "idle"];

    public Dictionary<string, F2AniInfo> sonAnisDic = [];

    /// <summary>The clips in the order of their definition.</summary>
    public List<string> aniNamesList = [];

    /// <summary>The frame list that clips and ranges count in.</summary>
    public List<F2SpriteInfo> realSprList = [];

    /// <summary>The names of methods, by the frame that calls them.</summary>
    public Dictionary<int, string> eventDic = [];
    public bool isInit;

    /// <summary>Builds the frames and clips, once: at the start, or when something is played before that.</summary>
    public void Init()
    {
        if (isInit)
            return;
        ReCaulFrameRate();
        CheckMyAnimationConfig();
        isInit = true;
        if (autoPlayIndex != NoClip)
            PlayByIndex(autoPlayIndex, autoPlayLoop, autoPlayYoYo);
        CheckMono();
    }

    public int spritesLength() => sprites.Length;

    public bool IsExistAniByName(string name) => GetNameAndLengthDic().ContainsKey(name);

    public Dictionary<string, F2AniInfo> GetNameAndLengthDic()
    {
        Init();
        return sonAnisDic;
    }

    /// <summary>Defines a clip, unless there is one of that name.</summary>
    /// <param name="data">Names of sprites with ";" between them; ",x" and ",y" after a name mirror that frame.</param>
    public void MakeMyAnimation(string name, string data)
    {
        if (sonAnisDic.ContainsKey(name))
            return;
        int start = realSprList.Count;
        foreach (string frame in data.Split(';'))
        {
            string[] items = frame.Split(',');
            if (Array.Find(sprites, sprite => sprite != null && sprite.Name == items[0]) is not { } found)
            {
                LoggerHelper.Debug($"F2Animation Wrong( null sprite) Form AnimationConfig. spriteName:{frame}");
                continue;
            }
            realSprList.Add(
                new F2SpriteInfo
                {
                    sprite = found,
                    flipX = items.Skip(1).Contains("x"),
                    flipY = items.Skip(1).Contains("y"),
                }
            );
        }
        AddClip(name, new F2AniInfo { start = start, length = realSprList.Count - start - 1 });
    }

    /// <summary>Makes clips of the sprites by their names: idle_0001 belongs to "idle", attack_20001 to "attack2".</summary>
    public void CheckNameAndLengthDic()
    {
        foreach (var (index, sprite) in sprites.Index())
        {
            if (sprite == null)
                continue;
            if (ClipNameOf(sprite.Name) is not { } name)
                LoggerHelper.Debug($"wrong png name from F2Animation:{sprite.Name}");
            else if (sonAnisDic.TryGetValue(name, out var clip))
                clip.length++;
            else
                AddClip(name, new F2AniInfo { start = index });
        }
    }

    void CheckMyAnimationConfig()
    {
        // lists and clips are copied: they grow, and the asset is shared
        if (anisScrObj != null && sonAnisDic.Count == 0)
            foreach (var (name, clip) in anisScrObj.aniNameList.Zip(anisScrObj.aniInfoList))
                AddClip(name, clip.Copy());
        if (anisScrObj != null && realSprList.Count == 0)
            realSprList.AddRange(anisScrObj.realSprList);
        if (realSprList.Count > 0)
            return;
        realSprList.AddRange(sprites.Select(sprite => new F2SpriteInfo { sprite = sprite }));
        if (realSprList.Count > 1)
            CheckNameAndLengthDic();
    }

    void AddClip(string name, F2AniInfo clip)
    {
        sonAnisDic[name] = clip;
        aniNamesList.Add(name);
        if (clip.eventFrame != F2AniInfo.NoEvent && !string.IsNullOrEmpty(clip.eventName))
            eventDic[clip.eventFrame] = clip.eventName;
    }

    string? ClipNameOf(string spriteName)
    {
        if (spriteName.Split('_') is not [var first, var second, ..])
            return null;
        string attack = aniNames.FirstOrDefault() ?? Attack;
        if (first.Contains(attack))
            return second is [not '0' and var direction, ..] ? first + direction : first;
        return second.Contains(attack) ? second[..Math.Max(0, second.Length - FrameDigits)] : first;
    }
}
