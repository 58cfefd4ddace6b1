using Korval.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>The event of the best hand, at a server that has it.</summary>
public sealed class BestHandTests : IDisposable
{
    private readonly PracticeServer server = new(new() { RandomSeed = 1, Commands = new(BestHands.CommandNumbers) });
    private readonly TestClient client;

    public BestHandTests()
    {
        client = TestClient.Whole(server);
        client.Host.FrameBegins += server.Advance;
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    [Fact]
    public void Its_button_moves_while_there_is_a_hand_to_send()
    {
        client.LogIn();
        TestHost host = client.Host;
        host.Click("shelf/tlmn");
        host.Until(() => host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, what: "the bets");
        host.Click("TableList/quick");
        host.Until(() => client.Games.Table != null, what: "the table");
        Node picture = host.Find("best hand/panel/send/picture");
        Assert.False(Moves());
        host.Until(() => host.Root.FindAll<Korval.CardTable.HandCard>().Any(), 60, "the cards");
        Assert.True(Moves());

        host.Click("best hand/panel/send");
        host.Advance(0.3);
        Assert.Contains(host.Root.FindAll<Label>(), static label => label.Text.EndsWith("Đây là bài đẹp nhất của bạn hôm nay.", StringComparison.Ordinal));
        Assert.False(Moves());
        host.Click("best hand/panel/rules");
        host.Advance(0.5);
        Assert.EndsWith("không có thưởng.", host.Find("rules window/theleText").Get<Label>().Text, StringComparison.Ordinal);

        bool Moves()
        {
            bool moved = false;
            for (int frame = 0; frame < 150; frame++)
            {
                host.Frame();
                moved |= picture.Rotation != 0;
            }

            return moved;
        }
    }
}
