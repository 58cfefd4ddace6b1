/*
 * Plays from the lobby to a dealt hand against a practice server and follows the button that sends
 * the best hand. The test owns both server and client, and each frame of the client's host also
 * advances the server. Waiting on the host therefore lets the server open the table and deal.
 */
using Korval.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>Tests of the event "Vua bài đẹp", in which players send their best hand to the server.</summary>
public sealed class BestHandTests : IDisposable
{
    /// <summary>
    /// The fixed seed makes the deal the same in each run.
    /// </summary>
    private readonly PracticeServer server = new(new() { RandomSeed = 1, Commands = new(BestHands.CommandNumbers) });
    private readonly TestClient client;

    public BestHandTests()
    {
        client = TestClient.CreateFullClient(server);
        // Without this the server's time would stand still and the waits below would run out.
        client.Host.FrameStarting += server.Advance;
    }

    public void Dispose()
    {
        // The client goes first because it uses the server.
        client.Dispose();
        server.Dispose();
    }

    [Fact]
    public void The_best_hand_button_shakes_after_a_deal_until_the_player_clicks_it()
    {
        client.LogIn();
        TestHost host = client.Host;
        host.Click("shelf/tlmn");
        host.AdvanceUntil(() => host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, conditionDescription: "the bets");
        host.Click("TableList/quick");
        host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "the table");
        Node picture = host.Find("best hand/panel/send/picture");
        // Before the deal there is nothing to send, so the picture must rest.
        Assert.False(IsPictureMoving());
        host.AdvanceUntil(() => host.Root.FindAll<Korval.CardTable.HandCard>().Any(), 60, "the cards");
        Assert.True(IsPictureMoving());

        host.Click("best hand/panel/send");
        host.Advance(0.3);
        Assert.Contains(host.Root.FindAll<Label>(), static label => label.Text.EndsWith("Đây là bài đẹp nhất của bạn hôm nay.", StringComparison.Ordinal));
        Assert.False(IsPictureMoving());
        host.Click("best hand/panel/rules");
        host.Advance(0.5);
        Assert.EndsWith("không có thưởng.", host.Find("rules window/theleText").Get<Label>().Text, StringComparison.Ordinal);

        bool IsPictureMoving()
        {
            bool hasMoved = false;
            // A shaking picture can be upright in a single frame, so any rotation within 150
            // frames counts as movement.
            for (int frame = 0; frame < 150; frame++)
            {
                host.RunFrame();
                hasMoved |= picture.Rotation != 0;
            }

            return hasMoved;
        }
    }
}
