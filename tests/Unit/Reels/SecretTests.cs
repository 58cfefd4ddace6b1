/*
 * Plays the same game for a jackpot winner and a loser side by side and demands that nothing
 * outside the reels differs before they rest. Each Player owns a client with its server, registers
 * the answer to the spin command, opens the game as a window or a scene and starts autoplay. The
 * test then compares what both see and have heard, advances both by one frame and repeats. It ends
 * as soon as either player has an answer and resting reels, since the result may show from then
 * on.
 */
using Korval.Look;
using Korval.Net;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>
/// Two players press at the same moment. One has won the jackpot and the other nothing, and until their reels rest both see
/// and hear the same.
/// </summary>
public sealed class SecretTests
{
    private const int Won = 7_777_777;
    private static readonly SlotPlay lost = new(3, 6, 8, 7, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1), won = new(3, 9, 5, 2, 9, 8, 9, 7, 4, 2, 9, 1, 7, 9, 1) { Won = Won, Lines = [(2, 9, 5)], Jackpot = true };

    /// <summary>
    /// Each key is a whole test case, the name of the game and its spin command, which Player
    /// splits at the space. Both outcomes write the same fields in the same order, so only their
    /// values differ.
    /// </summary>
    private static readonly Dictionary<string, Action<OutgoingRequest, bool>> windows = new()
    {
        ["minipoker MINIPOKER.START"] = static (reply, wins) => reply.WriteByteList(wins ? [12, 9, 11, 0, 10] : [1, 20, 33, 44, 51]).WriteInt(0).WriteString("").WriteBool(wins).WriteBool(false).WriteInt(wins ? Won : 0).WriteLong(0),
        ["war GUMMY.START"] = static (reply, wins) => reply.WriteString(wins ? "a-a-a" : "a-e-h").WriteInt(wins ? Won : 0).WriteString(wins ? "0-1-2" : "").WriteBool(false).WriteBool(wins),
        ["hoaqua KEOHOLO.START"] = static (reply, wins) => reply.WriteInt(0).WriteInt(0).WriteInt(wins ? Won : 0).WriteInt(0).WriteBool(false).WriteBool(wins),
        ["autochess PIGS.START"] = static (reply, wins) => reply.WriteByte(0).WriteByte(0).WriteInt(wins ? Won : 0).WriteByte(0).WriteBool(false).WriteBool(wins),
    };

    /// <summary>
    /// The games added here have no entry in windows. Player therefore opens them as scenes and
    /// answers with won or lost.
    /// </summary>
    public static TheoryData<string> Games => [.. windows.Keys, "Fish 69C.START", "Chest RIDERIR.START", "Bird EGYPT.START"];

    [Theory]
    [MemberData(nameof(Games))]
    public void Nothing_tells_a_jackpot_before_the_reels_do(string game)
    {
        using Player lucky = new(game, wins: true), unlucky = new(game, wins: false);
        while (!lucky.HasSeen && !unlucky.HasSeen)
        {
            // The comparison comes before the frames, so the state right after the click on
            // autoplay is checked too.
            Assert.Equal(unlucky.Sees(), lucky.Sees());
            Assert.Equal(unlucky.Heard, lucky.Heard);
            // Both hosts must advance by the same number of frames, or animations would differ for
            // reasons unrelated to the result.
            lucky.Client.Host.Frame();
            unlucky.Client.Host.Frame();
        }
    }

    private sealed class Player : IDisposable
    {
        private readonly ReelSet reels;
        /// <summary>
        /// The reels also rest before the spin starts. Without this flag HasSeen would be true at
        /// once and the loop would compare nothing.
        /// </summary>
        private bool isAnswered;

        public Player(string game, bool wins)
        {
            (string name, string command) = (game.Split(' ')[0], game.Split(' ')[1]);
            TestHost host = Client.Host;
            Client.LogIn();
            Client.Server.OnPlayerCommand(command, (player, _) =>
            {
                isAnswered = true;
                if (wins)
                {
                    // The payment and the announcement go out before the reply, so the winner's
                    // client learns of the jackpot from them while the reels still have to spin.
                    // It must hide both.
                    Client.Server.Pay(player.Player, Won);
                    Client.Server.Broadcast("NOTIFY_ALL", note => note.WriteByte(0).WriteString(Client.Session.ShownName).WriteString("100").WriteString($"{Won:N0}").WriteString(name));
                }

                // Looks up the whole test case, not the name alone, because the keys contain the
                // command.
                if (windows.TryGetValue(game, out Action<OutgoingRequest, bool>? answer))
                {
                    player.Reply(command, reply => answer(reply, wins));
                }
                else
                {
                    (wins ? won : lost).Answer(player, command);
                }
            });
            Node place = windows.ContainsKey(game) ? OpenWindow(name) : OpenScreen(name);
            // Single also guards the test: a place with no reels or with two sets would make the
            // exclusion in IsBeside meaningless.
            reels = place.FindAll<ReelSet>().Single();
            // Listening starts only now, so sounds from logging in and opening the game do not
            // count.
            host.Engine.Sounds.Played += (sound, _) => Heard.Add(sound);
            host.Click(place.FindAll<Button>().First(static button => button.Node.Name == "automatic").Node);
        }

        /// <summary>
        /// The initializer runs before the constructor's body, which already uses the client.
        /// </summary>
        public TestClient Client { get; } = TestClient.Whole();

        /// <summary>Each sound once: reels that tempt stop later.</summary>
        public SortedSet<string> Heard { get; } = [];

        public bool HasSeen => isAnswered && reels.IsStopped;

        private Node OpenWindow(string key)
        {
            Client.Games.OpenWindow(key);
            Client.Host.Advance(1);
            return Client.Host.Find($"Windows/{key}/window");
        }

        private Node OpenScreen(string scene)
        {
            TestHost host = Client.Host;
            host.Engine.Preferences.Set("needGuide", 2);
            host.Engine.Scenes.Load(scene);
            // Scenes keep their stakes under either "bets" or "tiles", so the wait accepts both.
            host.Until(() => host.Root.Find("bets/bet 100") != null || host.Root.Find("tiles/bet 100") != null, what: "the stakes");
            host.Advance(0.3);
            host.Click("enter game");
            host.Click("bet 100");
            host.Advance(0.6);
            return host.Engine.Scenes.Current!;
        }

        /// <summary>All texts, pictures and buttons beside the reels.</summary>
        public string[] Sees() =>
        [
            .. Client.Host.Root.FindAll<Label>().Where(IsBeside).Select(static label => $"{label.Node.Path}: {label.PlainText}"),
            .. Client.Host.Root.FindAll<Picture>().Where(IsBeside).Select(static picture => $"{picture.Node.Path}: {picture.Name}"),
            .. Client.Host.Root.FindAll<Button>().Where(IsBeside).Select(static button => $"{button.Node.Path}: {button.Usable}, {button.Waiting}, {button.Node.TryGet<ButtonLook>()?.Colour}"),
        ];

        /// <summary>
        /// The symbols on the reels differ by design and are left out of the comparison.
        /// </summary>
        private bool IsBeside(Component part) => !part.Node.IsIn(reels.Node);

        public void Dispose() => Client.Dispose();
    }
}
