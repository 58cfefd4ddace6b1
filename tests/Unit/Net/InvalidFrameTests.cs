using Korval.Net;

namespace Korval.Tests.Net;

/// <summary>
/// Sends invalid frames to all event handlers of a client. The client can ignore these frames, but must continue to work. The frames are
/// altered copies of frames that were recorded while a simulated player clicked at random, so new screens are tested automatically.
/// </summary>
public sealed class InvalidFrameTests
{
    private const int MaxFramesPerCommand = 3;
    private static readonly Lazy<List<byte[]>> recordedFrames = new(RecordFrames);

    /// <summary>Records frames that the practice server sends while a simulated player uses all parts of the client at random.</summary>
    private static List<byte[]> RecordFrames()
    {
        Dictionary<string, List<byte[]>> framesByCommand = [];
        using TestClient client = TestClient.CreateFullClient();
        client.Server.Options.AlterFrame = frame =>
        {
            List<byte[]> samples = framesByCommand.TryGetValue(GetCommandName(frame), out List<byte[]>? existingSamples) ? existingSamples : framesByCommand[GetCommandName(frame)] = [];
            if (samples.Count < MaxFramesPerCommand && !samples.Exists(other => other.SequenceEqual(frame)))
            {
                samples.Add(frame);
            }

            return null;
        };
        client.LogIn();
        JoinTable(client);
        client.Host.Advance(90);
        PlayRandomly(client, seed: 3, minutes: 20);
        Assert.True(framesByCommand.Count > 30, $"Only {framesByCommand.Count} commands were received: {string.Join(", ", framesByCommand.Keys)}");
        return [.. framesByCommand.Values.SelectMany(samples => samples)];
    }

    private static string GetCommandName(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

    private static void JoinTable(TestClient client)
    {
        client.Host.AdvanceUntil(() => client.Host.Engine.Scenes.CurrentName == "Lobby" && client.Host.Root.Find("tlmn") is { } tile && client.Host.Engine.Input.IsReachable(tile), conditionDescription: "the lobby");
        client.Host.Click("tlmn");
        client.Host.AdvanceUntil(() => client.Host.Root.Find("quick") is { } quickButton && quickButton.Get<Button>().AcceptsInput && client.Host.Engine.Input.IsReachable(quickButton), conditionDescription: "the bets");
        client.Host.Click("quick");
        client.Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a seat");
    }

    private static void PlayRandomly(TestClient client, int seed, double minutes)
    {
        RandomPlayer player = new(client.Host, seed);
        double end = client.Host.Now + minutes * 60;
        while (client.Host.Now < end)
        {
            player.TakeStep();
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Truncated_or_corrupted_frames_do_not_close_the_connection(bool isAtTable)
    {
        Random random = new(7);
        using TestClient client = TestClient.CreateFullClient();
        client.Host.AllowsInvalidFrames = true;
        client.LogIn();
        client.Host.Advance(3);
        if (isAtTable)
        {
            JoinTable(client);
            client.Host.Advance(20);
        }

        foreach (byte[] frame in recordedFrames.Value)
        {
            for (int length = 0; length < Math.Min(frame.Length, 120); length++)
            {
                client.Connection!.Session!.Deliver(frame[..length]);
            }

            for (int i = 0; i < 20 && frame.Length > 2; i++)
            {
                byte[] changedFrame = [.. frame];
                changedFrame[random.Next(2, changedFrame.Length)] = (byte)random.Next(256);
                client.Connection!.Session!.Deliver(changedFrame);
            }

            client.Host.Advance(0.2);
            Assert.True(client.Util.requestSender!.Socket.IsConnected, $"'{GetCommandName(frame)}' has closed the connection.");
        }

        client.Host.Advance(20);
        Assert.DoesNotContain(client.Host.LogLines, line => line.Text.Contains("matkhau1"));
    }

    [Theory]
    [InlineData(11)]
    [InlineData(12)]
    public void Controls_can_still_be_used_after_corrupted_frames(int seed)
    {
        Random random = new(seed);
        using TestClient client = TestClient.CreateFullClient();
        client.Host.AllowsInvalidFrames = true;
        client.LogIn();
        client.Server.Options.AlterFrame = frame =>
        {
            if (random.Next(8) != 0 || frame.Length < 4)
            {
                return null;
            }

            byte[] changedFrame = random.Next(2) == 0 ? frame[..random.Next(2, frame.Length)] : [.. frame];
            changedFrame[^1] = (byte)random.Next(256);
            return changedFrame;
        };
        PlayRandomly(client, seed, minutes: 15); // fails if no control can be pressed any more
    }
}
