using Korval.Look;
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>A slot machine in its window over the lobby. The test determines the results of the spins.</summary>
internal sealed class SlotWindow : IDisposable
{
    private readonly string key;

    /// <param name="key">The key of the game.</param>
    /// <param name="spinCommand">The command that requests a spin. Its first field is the bet.</param>
    /// <param name="writeReply">Writes the result of a spin.</param>
    /// <param name="sendsLines">Whether the request contains the selected lines before the key.</param>
    public SlotWindow(string key, string spinCommand, Action<OutgoingRequest> writeReply, bool sendsLines = false)
    {
        (this.key, WriteReply) = (key, writeReply);
        Client.LogIn();
        Client.Server.OnPlayerCommand(spinCommand, (player, request) =>
        {
            Bets.Add(request.ReadInt());
            Lines = sendsLines ? request.ReadList(static line => line.ReadByte()) : [];
            Assert.Equal(key, request.ReadString());
            if (RefusesSpins)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            if (!IgnoresSpins)
            {
                player.Reply(spinCommand, WriteReply);
            }
        });
        Open();
    }

    public TestClient Client { get; } = TestClient.CreateFullClient();
    public TestHost Host => Client.Host;

    /// <summary>The bets of all spins so far.</summary>
    public List<int> Bets { get; } = [];

    /// <summary>The lines of the last spin, numbered from 0.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [];

    public Action<OutgoingRequest> WriteReply { get; set; }
    public bool RefusesSpins { get; set; }
    public bool IgnoresSpins { get; set; }

    public ReelSet Reels => this["reels"].Get<ReelSet>();
    public bool IsOpen => Host.Find("Windows/" + key).Active;
    public bool IsSpinPending => this["spin"].Get<Button>().Waiting;
    public bool IsAutoplayOn => this["automatic"].Get<ButtonLook>().Colour == ButtonColour.Jade;

    /// <summary>The cells that are highlighted as winning.</summary>
    public int[] WinningCells => [.. Enumerable.Range(0, Reels.Symbols.Count).Where(cell => Reels.FindWinningSymbol(cell) != null)];

    public Node this[string path] => Host.Find($"Windows/{key}/window/{path}");

    public string GetText(string path) => this[path].Get<Label>().Text;

    public void Open()
    {
        Client.Games.OpenWindow(key);
        Host.Advance(0.5);
    }

    public void Click(string path, double waitSeconds = 0)
    {
        Host.Click(this[path]);
        Host.Advance(waitSeconds);
    }

    public void Dispose() => Client.Dispose();
}
