/// <summary>Plays short animations on elements, one for each, from the application root's object.</summary>
[LuaVisible("UIAnimateManager")]
public partial class UIAnimateManager : Component
{
    [LuaVisible("UIAnimateManager.IAnimatteInterface")]
    public interface IAnimatteInterface
    {
        /// <summary>Advances the animation by a frame. Returns true when the animation is over.</summary>
        bool onUpdate();
        void onRestStart();
        void onStop();

        /// <summary>Counts one more request for this animation.</summary>
        void addNum();

        /// <summary>The instance id of the animated element.</summary>
        int intanceID { get; set; }

        /// <summary>A callback that is only stored; the manager never calls it.</summary>
        Action<int>? endFun { get; set; }
    }

    public static UIAnimateManager? intance;
    readonly Dictionary<int, IAnimatteInterface> animations = [];
    readonly List<int> over = [];

    /// <summary>Makes an image flash and grow for a moment. An image that is flashing already begins anew.</summary>
    public static void AddItem_res(Image image)
    {
        if (intance == null)
            return;
        if (intance.getItem(image.Transform.InstanceId) is { } running)
            running.onRestStart();
        else
            intance.AddItem(new AnimItem_res(image));
    }

    public IAnimatteInterface? getItem(int id) => animations.GetValueOrDefault(id);

    public void AddItem(IAnimatteInterface item) => animations.TryAdd(item.intanceID, item);

    [LuaHidden]
    public void rcCallback(int id) => animations.Remove(id);

    protected override void OnStart() => intance = this;

    protected override void OnUpdate()
    {
        if (animations.Count == 0)
            return;
        foreach (var (id, item) in animations)
            if (item.onUpdate())
                over.Add(id);
        foreach (int id in over)
            rcCallback(id);
        over.Clear();
    }

    sealed class AnimItem_res : IAnimatteInterface
    {
        const float tm = 0.1f;
        const float scaleSize = 0.5f;

        readonly Image img;

        /// <summary>The image's own material; the image wears the copy <see cref="mat"/> during the animation.</summary>
        readonly Material? oMat;
        readonly Material mat;
        float starttm;
        int num;

        public AnimItem_res(Image image)
        {
            img = image;
            intanceID = image.Transform.InstanceId;
            oMat = image.Material;
            image.Material = mat = oMat != null ? oMat.Clone() : new Material(Shader.Find("UI/Custom/Default"));
            onRestStart();
        }

        public int intanceID { get; set; }
        public Action<int>? endFun { get; set; }

        public void onStop() { }

        public void addNum()
        {
            num++;
            if (LoggerHelper.CheckLogLv(LogLevel.DEBUG))
                Log.Info($"addNum{num} begin True");
        }

        public void onRestStart()
        {
            starttm = Time.Now;
            num = 1;
            mat.SetFloat("_Strength", 1);
        }

        public bool onUpdate()
        {
            float t = (Time.Now - starttm) / tm;
            if (t <= 1 && Alive(img))
            {
                mat.SetFloat("_Strength", t + 1.5f);
                img.Transform.LocalScale = new Vector3(1 + t * scaleSize);
                return false;
            }
            img.Transform.LocalScale = Vector3.One;
            img.Material = oMat;
            Destroy(mat);
            return true;
        }
    }
}
