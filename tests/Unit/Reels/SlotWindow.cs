using Korval.Look;
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>The window of a reel game over the lobby; its turns end as a test wants.</summary>
internal sealed class SlotWindow : IDisposable
{
    private readonly string key;

    /// <param name="key">Of the game.</param>
    /// <param name="start">The command that plays a turn; its request begins with the bet.</param>
    /// <param name="answer">Writes an answer.</param>
    /// <param name="withLines">The lines on which he bets come before the key.</param>
    public SlotWindow(string key, string start, Action<OutgoingRequest> answer, bool withLines = false)
    {
        (this.key, Answer) = (key, answer);
        Client.LogIn();
        Client.Server.OnPlayerCommand(start, (player, request) =>
        {
            Bets.Add(request.ReadInt());
            Lines = withLines ? request.ReadList(static line => line.ReadByte()) : [];
            Assert.Equal(key, request.ReadString());
            if (Refuses)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            if (!Silent)
            {
                player.Reply(start, Answer);
            }
        });
        Open();
    }

    public TestClient Client { get; } = TestClient.Whole();
    public TestHost Host => Client.Host;

    /// <summary>What has been staked, turn by turn.</summary>
    public List<int> Bets { get; } = [];

    /// <summary>On which the last turn was played, from 0.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [];

    public Action<OutgoingRequest> Answer { get; set; }
    public bool Refuses { get; set; }
    public bool Silent { get; set; }

    public ReelSet Reels => this["reels"].Get<ReelSet>();
    public bool IsOpen => Host.Find("Windows/" + key).Active;
    public bool IsWaiting => this["spin"].Get<Button>().Waiting;
    public bool IsAutomatic => this["automatic"].Get<ButtonLook>().Colour == ButtonColour.Jade;

    /// <summary>The cells whose symbols stand in front.</summary>
    public int[] Lit => [.. Enumerable.Range(0, Reels.Symbols.Count).Where(cell => Reels.FindWinningSymbol(cell) != null)];

    public Node this[string path] => Host.Find($"Windows/{key}/window/{path}");

    public string Text(string path) => this[path].Get<Label>().Text;

    public void Open()
    {
        Client.Games.OpenWindow(key);
        Host.Advance(0.5);
    }

    public void Click(string path, double seconds = 0)
    {
        Host.Click(this[path]);
        Host.Advance(seconds);
    }

    public void Dispose() => Client.Dispose();
}
