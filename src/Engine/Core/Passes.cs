namespace Engine;

/// <summary>The components that the frame calls, in their order.</summary>
internal static class Passes
{
    static readonly List<Component> starting = [];
    static readonly Pass[] all =
    [
        .. Enum.GetValues<Callback>()
            .Where(c => System.Numerics.BitOperations.IsPow2((int)c) && (c & Callback.Everywhere) != 0)
            .Select(c => new Pass(c)),
    ];

    public static void AwaitStart(Component c) => starting.Add(c);

    /// <summary>
    /// Starts the waiting components, including any that a start creates. A component that is due for destruction keeps waiting, since it
    /// may still be moved out of the tree that is to be destroyed.
    /// </summary>
    public static void Start()
    {
        int waiting = 0;
        for (int i = 0; i < starting.Count; i++)
        {
            var c = starting[i];
            if (c is { IsDestroyPending: true, IsLive: true })
                starting[waiting++] = c;
            else
                c.Start();
        }
        starting.RemoveRange(waiting, starting.Count - waiting);
    }

    public static void Add(Component c)
    {
        if (!c.Has(Callback.Everywhere))
            return;
        foreach (var pass in all)
            if (c.Has(pass.What))
                pass.Add(c);
    }

    public static void Run(Callback what) => Of(what).Run();

    /// <summary>Runs a callback with an argument; returns false when a component refuses.</summary>
    public static bool Run(Callback what, bool argument) => Of(what).Run(argument);

    public static void Reset()
    {
        starting.Clear();
        foreach (var pass in all)
            pass.Reset();
    }

    static Pass Of(Callback what)
    {
        foreach (var pass in all)
            if (pass.What == what)
                return pass;
        throw new ArgumentOutOfRangeException(nameof(what));
    }

    /// <summary>
    /// The components of one callback, sorted by update order, then by age. Disabling costs nothing: the next run drops disabled
    /// components. Enabled ones join before the next run.
    /// </summary>
    sealed class Pass(Callback what)
    {
        Component[] items = new Component[64];
        int count;
        readonly List<Component> joining = [];

        public Callback What => what;

        public void Add(Component c)
        {
            if ((c.Listed & what) != 0)
                return;
            c.Listed |= what;
            // some passes hardly ever run: destroyed components must not pile up waiting for them
            if (joining.Count == joining.Capacity)
                joining.RemoveAll(Dropped);
            joining.Add(c);
        }

        bool Dropped(Component c)
        {
            if (c.IsLive)
                return false;
            c.Listed &= ~what;
            return true;
        }

        public void Run()
        {
            Join();
            int end = count;
            int kept = 0;
            for (int i = 0; i < end; i++)
            {
                var c = items[i];
                if (Dropped(c))
                    continue;
                if (kept != i)
                    items[kept] = c;
                kept++;
                if (!c.IsDestroyPending)
                    c.Call(what);
            }
            if (kept == end)
                return;
            Array.Clear(items, kept, end - kept);
            count = kept;
        }

        public bool Run(bool argument)
        {
            Join();
            DropDead();
            bool agreed = true;
            for (int i = 0; i < count; i++)
                if (items[i] is { IsLive: true, IsDestroyPending: false } c)
                    agreed &= c.Call(what, argument);
            return agreed;
        }

        void DropDead()
        {
            int kept = 0;
            for (int i = 0; i < count; i++)
                if (!Dropped(items[i]))
                    items[kept++] = items[i];
            Array.Clear(items, kept, count - kept);
            count = kept;
        }

        public void Reset()
        {
            Array.Clear(items, 0, count);
            count = 0;
            joining.Clear();
        }

        void Join()
        {
            if (joining.Count == 0)
                return;
            joining.Sort(Compare);
            int total = count + joining.Count;
            if (total > items.Length)
                Array.Resize(ref items, Math.Max(total, items.Length * 2));
            int old = count - 1;
            int fresh = joining.Count - 1;
            for (int at = total - 1; fresh >= 0; at--)
                items[at] = old >= 0 && Compare(items[old], joining[fresh]) > 0 ? items[old--] : joining[fresh--];
            count = total;
            joining.Clear();
        }

        static int Compare(Component a, Component b) =>
            a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.InstanceId.CompareTo(b.InstanceId);
    }
}
