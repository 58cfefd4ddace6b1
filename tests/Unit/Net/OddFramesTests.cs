/*
 * Feeds damaged server frames to a client and checks that its connection and its screens survive.
 * Record first collects intact frames from a practice session through the AlterFrame hook; one
 * test then delivers cut and changed versions of them straight to the session. The other test uses
 * the same hook to damage replies on their way while a random player presses on. Fixed seeds drive
 * the choices made here, and time is the host's own clock.
 */
using Korval.Net;

namespace Korval.Tests.Net;

/// <summary>
/// Whatever a frame holds, it costs at most itself. All handlers that a client has registered are tried, so a new screen
/// is covered as soon as the random player finds it.
/// </summary>
public sealed class OddFramesTests
{
    private const int FramesOfEachCommand = 3;
    /// <summary>
    /// Recorded at first use and shared by the test cases, so nobody may change these arrays. If
    /// Record throws, Lazy keeps the exception and each later use fails with it.
    /// </summary>
    private static readonly Lazy<List<byte[]>> recorded = new(Record);

    /// <summary>What a practice server says while somebody wanders through the whole client.</summary>
    private static List<byte[]> Record()
    {
        Dictionary<string, List<byte[]>> frames = [];
        using TestClient client = TestClient.Whole();
        client.Server.Options.AlterFrame = frame =>
        {
            List<byte[]> same = frames.TryGetValue(Name(frame), out List<byte[]>? known) ? known : frames[Name(frame)] = [];
            // Repeats of the same bytes would add nothing, so up to three different frames are
            // kept for a command.
            if (same.Count < FramesOfEachCommand && !same.Exists(other => other.SequenceEqual(frame)))
            {
                same.Add(frame);
            }

            // Null lets the frame pass unaltered; this hook only listens.
            return null;
        };
        client.LogIn();
        SitDown(client);
        client.Host.Advance(90);
        Wander(client, seed: 3, minutes: 20);
        // A walk that got stuck early would leave the tests with little to try, so a poor
        // recording fails here.
        Assert.True(frames.Count > 30, $"Only {frames.Count} commands were heard: {string.Join(", ", frames.Keys)}");
        return [.. frames.Values.SelectMany(same => same)];
    }

    private static string Name(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

    private static void SitDown(TestClient client)
    {
        // Being in the scene is not enough: a click counts only once the tile can be reached.
        client.Host.Until(() => client.Host.Engine.Scenes.CurrentName == "Lobby" && client.Host.Root.Find("tlmn") is { } tile && client.Host.Engine.Input.CanReach(tile), what: "the lobby");
        client.Host.Click("tlmn");
        client.Host.Until(() => client.Host.Root.Find("quick") is { } quick && quick.Get<Button>().AcceptsInput && client.Host.Engine.Input.CanReach(quick), what: "the bets");
        client.Host.Click("quick");
        client.Host.Until(() => client.Games.Table != null, what: "a seat");
    }

    private static void Wander(TestClient client, int seed, double minutes)
    {
        RandomPlayer player = new(client.Host, seed);
        double end = client.Host.Now + minutes * 60;
        // Nothing else in the loop moves the clock, so Act has to, or the loop would not end.
        while (client.Host.Now < end)
        {
            player.Act();
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_frame_cut_anywhere_or_changed_at_random_costs_only_itself(bool atTable)
    {
        Random random = new(7);
        using TestClient client = TestClient.Whole();
        client.Host.OddFrames = true;
        client.LogIn();
        client.Host.Advance(3);
        if (atTable)
        {
            SitDown(client);
            client.Host.Advance(20);
        }

        foreach (byte[] frame in recorded.Value)
        {
            // Cuts stop short of the whole frame: one of 5 bytes is delivered with 0, 1, 2, 3 and
            // 4 bytes.
            for (int length = 0; length < Math.Min(frame.Length, 120); length++)
            {
                client.Link!.Session!.Deliver(frame[..length]);
            }

            for (int i = 0; i < 20 && frame.Length > 2; i++)
            {
                // A copy keeps the shared recording intact. Bytes 0 and 1 hold the command number
                // and stay, so the damaged fields reach the handler of that command.
                byte[] odd = [.. frame];
                odd[random.Next(2, odd.Length)] = (byte)random.Next(256);
                client.Link!.Session!.Deliver(odd);
            }

            client.Host.Advance(0.2);
            // Checked after each recorded frame, so that a failure names the command.
            Assert.True(client.Util.requestSender!.Socket.IsConnected, $"'{Name(frame)}' has ended the link.");
        }

        client.Host.Advance(20);
        Assert.DoesNotContain(client.Host.Lines, line => line.Text.Contains("matkhau1"));
    }

    [Theory]
    [InlineData(11)]
    [InlineData(12)]
    public void Odd_replies_leave_every_screen_usable(int seed)
    {
        Random random = new(seed);
        using TestClient client = TestClient.Whole();
        client.Host.OddFrames = true;
        client.LogIn();
        // Set after the login, which therefore gets its replies unharmed.
        client.Server.Options.AlterFrame = frame =>
        {
            if (random.Next(8) != 0 || frame.Length < 4)
            {
                return null;
            }

            // Of the one in eight frames chosen, about half are cut. A cut down to 2 bytes leaves
            // only the command number, and the next line then changes its low byte, so the frame
            // may arrive as another command.
            byte[] odd = random.Next(2) == 0 ? frame[..random.Next(2, frame.Length)] : [.. frame];
            odd[^1] = (byte)random.Next(256);
            return odd;
        };
        Wander(client, seed, minutes: 15); // fails when there is nothing left to press
    }
}
