using Korval.Engine;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Kit;

/// <summary>A slot machine that only starts bonus games. The test decides how the server replies.</summary>
public sealed class FakeSlotMachine : Component
{
    private readonly TestClient client;
    private readonly string key;

    /// <param name="client">A client with only the shared services. The constructor logs the player in.</param>
    /// <param name="key">The key of the bonus game.</param>
    /// <param name="addGame">Registers the bonus game in the client.</param>
    public FakeSlotMachine(TestClient client, string key, Action<Host> addGame)
    {
        (this.client, this.key) = (client, key);
        client.LogIn();
        client.Host.Engine.Add(new BonusGameRegistry());
        addGame(client.Host.Engine);
        client.Host.Show(new("slot", Box.FillParent, this, new Picture("places/river-night"))).SendToBack(); // windows must appear in front of the slot machine
    }

    /// <summary>True while no bonus game is running.</summary>
    public bool IsBonusGameOver { get; private set; } = true;

    /// <summary>The requests that the bonus game has sent: the command, then the fields as hexadecimal bytes.</summary>
    public List<string> Requests { get; } = [];

    /// <summary>Sets how the server replies to a command. If <paramref name="sendReply"/> throws an exception, the request is refused.</summary>
    public void SetReply(string command, Action<Session> sendReply) => client.Server.OnPlayerCommand(command, (player, request) =>
    {
        Requests.Add($"{command} {string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}"))}");
        sendReply(player);
    });

    /// <summary>Starts the bonus game, as after a spin that has won one.</summary>
    public void StartBonusGame(int bet = 10_000, int bonusSize = 5, bool isTrial = false)
    {
        IsBonusGameOver = false;
        UntilDisabled.Run(Play());

        IEnumerator<Wait> Play()
        {
            yield return UntilDisabled.Run(Host.Get<BonusGameRegistry>().Play(Node, key, new(bet, bonusSize, isTrial)));
            IsBonusGameOver = true;
        }
    }
}
