/*
 * Runs two simulated clients in lockstep for one game, each with its own server that scripts a
 * jackpot or a losing spin, and compares what they show and play after each frame. The constructor
 * of Player logs in, installs the scripted reply, opens the game as a window or as a scene and
 * starts autoplay, so a new pair is ready to be compared. Test cases are strings such as "war
 * GUMMY.START": the name to open, a space, and the command that the server must answer. Games with
 * an entry in the reply table open as windows, the others as scenes.
 */
using Korval.Look;
using Korval.Net;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>
/// Compares two players who spin at the same moment. One of them wins the jackpot, the other nothing. Until their reels stop,
/// both must see and hear the same.
/// </summary>
public sealed class HiddenResultTests
{
    private const int JackpotAmount = 7_777_777;
    /// <summary>
    /// In the jackpot, the number 9 occurs once in each group of three numbers, five times in all,
    /// which matches the 9 and the 5 of its winning line.
    /// </summary>
    private static readonly ScriptedSpin losingSpin = new(3, 6, 8, 7, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1), jackpotSpin = new(3, 9, 5, 2, 9, 8, 9, 7, 4, 2, 9, 1, 7, 9, 1) { WinAmount = JackpotAmount, WinningLines = [(2, 9, 5)], IsJackpot = true };

    /// <summary>
    /// Each reply has the same fields in the same order for both outcomes, and just the values
    /// depend on the flag. A new window game needs an entry here, because the key also decides how
    /// Player opens the game.
    /// </summary>
    private static readonly Dictionary<string, Action<OutgoingRequest, bool>> windowReplies = new()
    {
        ["minipoker MINIPOKER.START"] = static (reply, wins) => reply.WriteByteList(wins ? [12, 9, 11, 0, 10] : [1, 20, 33, 44, 51]).WriteInt(0).WriteString("").WriteBool(wins).WriteBool(false).WriteInt(wins ? JackpotAmount : 0).WriteLong(0),
        ["war GUMMY.START"] = static (reply, wins) => reply.WriteString(wins ? "a-a-a" : "a-e-h").WriteInt(wins ? JackpotAmount : 0).WriteString(wins ? "0-1-2" : "").WriteBool(false).WriteBool(wins),
        ["hoaqua KEOHOLO.START"] = static (reply, wins) => reply.WriteInt(0).WriteInt(0).WriteInt(wins ? JackpotAmount : 0).WriteInt(0).WriteBool(false).WriteBool(wins),
        ["autochess PIGS.START"] = static (reply, wins) => reply.WriteByte(0).WriteByte(0).WriteInt(wins ? JackpotAmount : 0).WriteByte(0).WriteBool(false).WriteBool(wins),
    };

    public static TheoryData<string> Games => [.. windowReplies.Keys, "Fish 69C.START", "Chest RIDERIR.START", "Bird EGYPT.START"];

    [Theory]
    [MemberData(nameof(Games))]
    public void A_jackpot_is_not_revealed_before_the_reels_stop(string game)
    {
        using Player lucky = new(game, wins: true), unlucky = new(game, wins: false);
        // The loop ends as soon as one player has seen the result, since from then on the two may
        // differ. The condition is checked after both clients have run a frame, so the frame in
        // which the first reels stop is not compared.
        while (!lucky.HasSeenResult && !unlucky.HasSeenResult)
        {
            Assert.Equal(unlucky.GetVisibleState(), lucky.GetVisibleState());
            Assert.Equal(unlucky.PlayedSounds, lucky.PlayedSounds);
            lucky.Client.Host.RunFrame();
            unlucky.Client.Host.RunFrame();
        }
    }

    private sealed class Player : IDisposable
    {
        private readonly ReelSet reels;
        private bool hasReplied;

        public Player(string game, bool wins)
        {
            (string name, string command) = (game.Split(' ')[0], game.Split(' ')[1]);
            TestHost host = Client.Host;
            Client.LogIn();
            Client.Server.OnPlayerCommand(command, (player, _) =>
            {
                // Reels at rest before the spin must not count as a seen result, so HasSeenResult
                // also needs this flag.
                hasReplied = true;
                if (wins)
                {
                    // The payment and the public announcement go out before the reply to the spin.
                    // The winner's client thus learns of the jackpot early, through two other
                    // channels, and must keep both quiet.
                    Client.Server.Cashier.Pay(player.Player, JackpotAmount);
                    Client.Server.Broadcast("NOTIFY_ALL", message => message.WriteByte(0).WriteString(Client.Session.ShownName).WriteString("100").WriteString($"{JackpotAmount:N0}").WriteString(name));
                }

                if (windowReplies.TryGetValue(game, out Action<OutgoingRequest, bool>? writeReply))
                {
                    player.Reply(command, reply => writeReply(reply, wins));
                }
                else
                {
                    (wins ? jackpotSpin : losingSpin).SendReply(player, command);
                }
            });
            Node screen = windowReplies.ContainsKey(game) ? OpenWindow(name) : OpenScreen(name);
            reels = screen.FindAll<ReelSet>().Single();
            // Sounds are recorded from here on, after the game has opened and before the click
            // that starts the spin.
            host.Engine.Sounds.Played += (sound, _) => PlayedSounds.Add(sound);
            host.Click(screen.FindAll<Button>().First(static button => button.Node.Name == "automatic").Node);
        }

        public TestClient Client { get; } = TestClient.CreateFullClient();

        /// <summary>The sounds so far, each listed once. Reels that can still complete a big win stop later, so the numbers of sounds differ.</summary>
        public SortedSet<string> PlayedSounds { get; } = [];

        public bool HasSeenResult => hasReplied && reels.IsStopped;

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
            // The stakes are under "bets" or "tiles", depending on the game's layout, so either
            // one ends the wait.
            host.AdvanceUntil(() => host.Root.Find("bets/bet 100") != null || host.Root.Find("tiles/bet 100") != null, conditionDescription: "the stakes");
            host.Advance(0.3);
            host.Click("enter game");
            host.Click("bet 100");
            host.Advance(0.6);
            return host.Engine.Scenes.Current!;
        }

        /// <summary>Returns all texts, pictures and buttons outside the reels.</summary>
        public string[] GetVisibleState() =>
        [
            .. Client.Host.Root.FindAll<Label>().Where(IsOutsideReels).Select(static label => $"{label.Node.Path}: {label.PlainText}"),
            .. Client.Host.Root.FindAll<Picture>().Where(IsOutsideReels).Select(static picture => $"{picture.Node.Path}: {picture.Name}"),
            .. Client.Host.Root.FindAll<Button>().Where(IsOutsideReels).Select(static button => $"{button.Node.Path}: {button.Usable}, {button.Waiting}, {button.Node.TryGet<ButtonLook>()?.Colour}"),
        ];

        /// <summary>
        /// The reels are left out because the two spins stop on different symbols.
        /// </summary>
        private bool IsOutsideReels(Component part) => !part.Node.IsInSubtreeOf(reels.Node);

        public void Dispose() => Client.Dispose();
    }
}
