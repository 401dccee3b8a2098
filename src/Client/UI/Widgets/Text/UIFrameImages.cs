using kq.res;

namespace uiext;

/// <summary>Shows numbered sprites of an atlas one after another on the image beside it.</summary>
[Authored]
public class UIFrameImages : Component
{
    /// <summary>The most frames of an animation: their number comes from a text that a player wrote.</summary>
    public const int MaxFrames = 64;

    public int m_fps = 3;
    public bool m_loop = true;

    /// <summary>Whether the animation starts when the component is first active.</summary>
    public bool m_auto = true;
    public List<Sprite> m_spriteList = [];

    Image? image;
    bool play;
    int curIndex;
    FrameClock clock;

    public int m_count => m_spriteList.Count;

    /// <summary>Takes the sprites prefix1 to prefix + length as its frames; missing ones are skipped.</summary>
    public void Play(string atlasName, string prefix, int length, bool auto)
    {
        m_spriteList.Clear();
        string bundle = SpritePool.GetABName(atlasName);
        for (int i = 1; i <= Math.Min(length, MaxFrames); i++)
        {
            string name = prefix + i;
            if (
                SpritePool.instance.HasSprite(atlasName, name)
                && AssetLoader2.Instance?.loadUIObject(bundle, name, typeof(Sprite)) is Sprite frame
            )
                m_spriteList.Add(frame);
        }
        m_auto = auto;
    }

    [Callable]
    public void Stop() => play = false;

    protected override void OnStart()
    {
        image = GetComponent<Image>();
        play = m_auto;
    }

    protected override void OnUpdate()
    {
        if (!play || m_count == 0 || image == null || !clock.Tick(m_fps))
            return;
        if (++curIndex >= m_count)
        {
            curIndex = 0;
            play = m_loop;
        }
        image.Sprite = m_spriteList[curIndex];
    }
}
