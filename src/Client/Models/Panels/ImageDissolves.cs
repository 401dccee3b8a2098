namespace uiext;

/// <summary>The panel images that are dissolving or appearing, each with a material of its own for that time.</summary>
sealed class ImageDissolves
{
    /// <summary>The type that burns an image away; every other one lets it appear.</summary>
    const int VANISH = 2;
    const string SHADER = "UI/Custom/Default";
    const string KEYWORD = "DISSOLVEA";
    const string AMOUNT = "_BurnAmount";

    readonly List<Dissolve> running = [];

    public void Start(Graphic image, int type, float seconds, LuaFunctionRef? onEnd)
    {
        // an image that is already dissolving has a temporary material; take its original from that dissolve
        var own = running.Find(other => other.Copy == image.Material) is { } earlier ? earlier.Own : image.Material;
        var copy = own?.Clone() ?? new Material(null);
        copy.Shader = Shader.Find(SHADER);
        copy.SetKeyword(KEYWORD, true);
        image.Material = copy;
        var dissolve = new Dissolve(image, own, copy, type == VANISH, seconds, Time.Now + seconds, onEnd);
        dissolve.Burn();
        running.Add(dissolve);
    }

    public void Update()
    {
        foreach (var dissolve in running)
            dissolve.Burn();
        // all ended dissolves are taken out first, since a script may start the next one in its callback
        if (!running.Exists(static dissolve => dissolve.IsOver))
            return;
        var ended = running.FindAll(static dissolve => dissolve.IsOver);
        running.RemoveAll(ended.Contains);
        foreach (var dissolve in ended)
            dissolve.End(tellScript: dissolve.Image != null);
    }

    public void Clear()
    {
        running.ForEach(dissolve => dissolve.End(tellScript: false));
        running.Clear();
    }

    sealed record Dissolve(Graphic Image, Material? Own, Material Copy, bool Vanishes, float Seconds, float EndTime, LuaFunctionRef? OnEnd)
    {
        public bool IsOver => Image == null || Time.Now >= EndTime;

        public void Burn()
        {
            float left = Seconds > 0 ? Math.Clamp((EndTime - Time.Now) / Seconds, 0, 1) : 0;
            Copy.SetFloat(AMOUNT, Vanishes ? 1 - left : left);
        }

        public void End(bool tellScript)
        {
            if (Image.Material == Copy)
                Image.Material = Own;
            if (tellScript)
                OnEnd.Report();
            OnEnd?.Dispose();
        }
    }
}
