using Korval.Engine;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Kit;

/// <summary>A slot that does nothing but award a bonus game. The server answers with what it is given.</summary>
public sealed class BonusSlot : Component
{
    private readonly TestClient client;
    private readonly string key;

    /// <param name="client">Only the shared services; the slot logs in.</param>
    /// <param name="key">Of the game.</param>
    /// <param name="add">Adds the game.</param>
    public BonusSlot(TestClient client, string key, Action<Host> add)
    {
        (this.client, this.key) = (client, key);
        client.LogIn();
        client.Host.Engine.Add(new BonusGameRegistry());
        add(client.Host.Engine);
        client.Host.Show(new("slot", Box.FillParent, this, new Picture("places/river-night"))).SendToBack(); // windows lie over it
    }

    /// <summary>The bonus game is over.</summary>
    public bool HasControls { get; private set; } = true;

    /// <summary>The requests of the game, each with the bytes of its fields.</summary>
    public List<string> Heard { get; } = [];

    /// <summary>Answers a command, or throws a refusal.</summary>
    public void Answer(string command, Action<Session> answer) => client.Server.OnPlayerCommand(command, (player, request) =>
    {
        Heard.Add($"{command} {string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}"))}");
        answer(player);
    });

    public void Award(int bet = 10_000, int times = 5, bool trial = false)
    {
        HasControls = false;
        UntilDisabled.Run(Play());

        IEnumerator<Wait> Play()
        {
            yield return UntilDisabled.Run(Host.Get<BonusGameRegistry>().Play(Node, key, new(bet, times, trial)));
            HasControls = true;
        }
    }
}
