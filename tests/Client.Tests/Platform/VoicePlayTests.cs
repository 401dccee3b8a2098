/*
 * Plays voice messages from addresses that the player of the message cannot vouch for. One local
 * FileServer stands for the configured voice service and a second for a foreign machine. The
 * refused table pairs an address with the text its log line must contain; the theory plays it and
 * waits for the failure answer. The last test goes the other way and plays a long recording from a
 * script, through a redirect that stays on the service.
 */
using Client.Tests.Script;
using Engine;
using Xunit;

/// <summary>The address of a voice message is a text that any player can type, and the file is whatever that player has uploaded.</summary>
public sealed class VoicePlayTests : ScriptTest
{
    const int Rate = Microphone.SampleRate;
    /// <summary>
    /// Offsets of the low bytes of three little-endian 16-bit fields in the WAV header. The high
    /// bytes stay zero, so writing 17 at 20 makes the encoding 17.
    /// </summary>
    const int EncodingAt = 20;
    const int ChannelsAt = 22;
    const int BitsAt = 34;

    readonly FileServer service = new();
    readonly FileServer other = new();

    /// <summary>The refused cases by name, each with the text that its log line has to contain, and the address to play.</summary>
    static readonly Dictionary<string, (string Named, Func<VoicePlayTests, string> Address)> refused = new()
    {
        ["another port"] = ("is not the server", test => test.other.Address + "/voice/1"),
        ["another host"] = ("is not the server", test => test.Offer(Silence(1)).Replace("127.0.0.1", "localhost")),
        ["another scheme"] = ("is not the server", test => test.Offer(Silence(1)).Replace("http:", "https:")),
        ["the service as a user name"] = ("is not the server", test => $"{test.service.Address}@{test.other.Address["http://".Length..]}/"),
        ["a file"] = ("only http and https", _ => "file:///etc/passwd"),
        ["redirect elsewhere"] = ("is not the server", test => test.Redirect(test.other.Address + "/voice/1")),
        ["redirect in a circle"] = ("redirects", test => test.Redirect("/moved")),
        ["Ogg"] = ("no WAV file", test => test.Offer([.. "OggS"u8, .. new byte[100]])),
        ["ADPCM"] = ("encoding 17", test => test.Offer(Changed(EncodingAt, 17))),
        ["stereo"] = ("2 channels", test => test.Offer(Changed(ChannelsAt, 2))),
        ["8 bits"] = ("8 bits", test => test.Offer(Changed(BitsAt, 8))),
        ["too many bytes"] = ("too long", test => test.Offer(Silence(70))),
        ["too many seconds"] = ("120 s", test => test.Offer(Silence(120, 8000))),
        ["absurd rate"] = ("2000000000 samples", test => test.Offer(WaveFile.Write(new short[9], 2_000_000_000))),
        ["no samples"] = ("0 s", test => test.Offer(Silence(0))),
        ["cut short"] = ("cut short", test => test.Offer(Silence(1)[..30])),
    };

    /// <summary>
    /// Hands out only the names, because the delegates in the table cannot be written out as test
    /// data. The test looks its case up again by name.
    /// </summary>
    public static IEnumerable<TheoryDataRow<string>> Names => refused.Keys.Select(name => new TheoryDataRow<string>(name));

    /// <summary>
    /// The service is static and may have been put to use by a script, so a new one takes its place
    /// for later tests.
    /// </summary>
    public override void Dispose()
    {
        service.Dispose();
        other.Dispose();
        base.Dispose();
        VoiceMessages.Service = new WebVoiceService();
    }

    [Theory, MemberData(nameof(Names))]
    public void What_is_no_recording_of_the_service_costs_one_line(string name)
    {
        ExpectError(refused[name].Named);
        // A good recording waits on the foreign server, so a request that strayed there would
        // succeed and show up in Asked.
        other.Files["voice/1"] = Silence(1);
        string? answer = null;
        new WebVoiceService { Address = service.Address + "/voice" }.Play(refused[name].Address(this), json => answer = json);
        StepUntil(() => answer != null);
        Assert.StartsWith("""{"result":1,""", answer);
        Assert.Single(Errors);
        Assert.Empty(other.Asked);
        Assert.Null(GameObject.Find("VoiceMessage"));
    }

    [Fact]
    public void A_player_who_never_recorded_hears_a_full_minute_that_the_service_has_moved()
    {
        GameConfig.voiceUrl = service.Address + "/voice";
        // One second over a minute, to show that playback does not stop at 60. The address
        // returned here is not used, as the script gets the redirecting one.
        Offer(Silence(61));
        Do($"MicroPhoneInput.getInstance():PlayRecord('{Redirect("/voice/1")}')");
        // While the object does not exist the whole chain yields null, which is not Loaded, so the
        // wait goes on.
        StepUntil(() => GameObject.Find("VoiceMessage")?.GetComponent<AudioSource>()!.Clip!.State == ClipState.Loaded);
        Assert.Equal(61, GameObject.Find("VoiceMessage")!.GetComponent<AudioSource>()!.Clip!.Length);
    }

    /// <summary>
    /// A sample is a 16-bit zero. At 8000 samples a second, 120 s are 960,000 samples or 1,920,000
    /// bytes, few enough for the case to meet the limit on seconds instead of the one on bytes.
    /// </summary>
    static byte[] Silence(int seconds, int rate = Rate) => WaveFile.Write(new short[seconds * rate], rate);

    static byte[] Changed(int at, byte value)
    {
        byte[] file = Silence(1);
        file[at] = value;
        return file;
    }

    /// <summary>
    /// Replaces the one file of the service, so only the last offer counts.
    /// </summary>
    string Offer(byte[] file)
    {
        service.Files["voice/1"] = file;
        return service.Address + "/voice/1";
    }

    /// <summary>
    /// The location may be relative; "/moved" leads back to itself and makes the endless circle.
    /// </summary>
    string Redirect(string location)
    {
        service.Moved["moved"] = location;
        return service.Address + "/moved";
    }
}
