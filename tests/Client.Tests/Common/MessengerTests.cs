/*
 * Checks whom a Messenger broadcast reaches, in what order, and which misuse throws or is only
 * logged. Handlers note their calls in one list, which the tests compare afterwards; xUnit makes a
 * new instance per test, so it starts empty. Broadcast asks the script hook before the handlers,
 * while LuaBroadcast goes to the handlers alone.
 */
using Xunit;

public class MessengerTests : CommonTest
{
    readonly List<string> heard = [];

    [Fact]
    public void Handlers_run_in_the_order_of_their_latest_subscription_over_the_list_as_it_was()
    {
        Callback b = () => heard.Add("b");
        // Changes the subscriptions while they are being walked. The running broadcast still
        // reaches b and not the new handler; the next one shows both changes.
        Callback a = () =>
        {
            heard.Add("a");
            Messenger.RemoveListener("e", b);
            Messenger.AddListener("e", () => heard.Add("late"));
        };
        Messenger.AddListener("e", b);
        Messenger.AddListener("e", a);
        // Adding b again moves it behind a and makes no second entry, so b is heard once, after a.
        Messenger.AddListener("e", b);

        Messenger.Broadcast("e");
        Assert.Equal(["a", "b"], heard);
        heard.Clear();
        Messenger.Broadcast("e");
        Assert.Equal(["a", "late"], heard);
    }

    [Fact]
    public void The_first_handler_fixes_the_signature_until_the_last_one_is_gone()
    {
        ExpectError("Signature error:e");
        Callback<int> first = _ => heard.Add("int");
        Messenger.AddListener("e", first);

        var error = Assert.Throws<Messenger.ListenerException>(() => Messenger.AddListener<float>("e", _ => { }));
        Assert.Equal(
            "Attempting to add listener with inconsistent signature for event type e. Current listeners have type Callback`1 and listener being added has type Callback`1",
            error.Message
        );
        Assert.Throws<Messenger.ListenerException>(() => Messenger.RemoveListener<float>("e", _ => { }));
        Assert.Throws<Messenger.BroadcastException>(() => Messenger.RequireValue("e"));
        // A wrong signature throws when adding, removing or requiring a value, but a broadcast
        // only logs it and calls no handler. A name without handlers logs nothing.
        Messenger.Broadcast("e", 1f);
        Messenger.Broadcast("nobody", 1f);
        Assert.Equal(["Signature error:e"], ErrorTexts);

        Messenger.RemoveListener("nobody", first);
        Messenger.RemoveListener("e", first);
        Messenger.AddListener<float>("e", _ => heard.Add("float"));
        Messenger.Broadcast("e", 1f);
        Assert.Equal(["float"], heard);
    }

    [Fact]
    public void A_failing_handler_stops_neither_the_others_nor_the_broadcaster()
    {
        ExpectError("broadcast error:");
        Messenger.AddListener("e", () => heard.Add("1"));
        Messenger.AddListener("e", () => throw new InvalidOperationException("no"));
        Messenger.AddListener("e", () => heard.Add("3"));

        Messenger.Broadcast("e");

        Messenger.LuaBroadcast("e", []);

        Assert.Equal(["1", "3", "1", "3"], heard);
        Assert.All(ErrorTexts, text => Assert.StartsWith("broadcast error:e: System.InvalidOperationException: no", text));
        Assert.Equal(2, ErrorTexts.Count);
    }

    [Fact]
    public void Scripts_see_every_broadcast_first_and_can_answer_it()
    {
        Messenger.AddListener<int, string>("e", (number, text) => heard.Add(number + text));
        Messenger.AddReturnListener("value", () => "first");
        Messenger.AddReturnListener("value", () => "host");
        // A result other than null is taken as the answer and keeps the handlers from running, as
        // for the argument 2 below.
        Messenger.luaCallback = (name, args) =>
        {
            heard.Add($"{name}({string.Join(',', args)})");
            return args.Contains(2) || name == "mine" ? "script" : null;
        };

        Messenger.Broadcast("e", 1, "x");
        Messenger.Broadcast("e", 2, "x");
        Assert.Equal(["e(1,x)", "1x", "e(2,x)"], heard);
        // The hook returns null for this name, so the handlers answer, and the last one's value
        // wins.
        Assert.Equal("host", Messenger.RequireValue("value"));
        Assert.Equal("script", Messenger.RequireValue("mine"));
        Assert.Null(Messenger.RequireValue("nobody", 1));
    }

    [Fact]
    public void A_script_broadcast_fits_its_numbers_and_skips_the_hook()
    {
        ExpectError("broadcast error:");
        Messenger.luaCallback = (_, _) => "script";
        Messenger.AddListener<int, uint, float>("e", (a, b, c) => heard.Add($"{a} {b} {c}"));

        // The doubles are converted to each parameter's type; 4000000000 fits uint but not int.
        // The hook would answer everything, so a handler that runs shows that it was not asked.
        Messenger.LuaBroadcast("e", [-2.0, 4000000000.0, 0.5]);
        Assert.Equal(["-2 4000000000 0.5"], heard);

        // One argument too few, a negative number for uint and a text for int: each logs an error
        // and leaves the handler uncalled.
        Messenger.LuaBroadcast("e", [1.0, 2.0]);
        Messenger.LuaBroadcast("e", [1.0, -2.0, 3.0]);
        Messenger.LuaBroadcast("e", ["1", 2.0, 3.0]);
        Assert.Single(heard);
        Assert.Equal(3, ErrorTexts.Count(line => line.StartsWith("broadcast error:")));
    }
}
