/*
 * Registers a card game and a slot machine that exist nowhere but here, then plays both through
 * the lobby to show that the rest of the portal picks them up from their registration. Each game
 * has a client half and a practice server half, which meet through the ServerKey of a shared
 * GameInfo. The tests register both halves first, then OpenFromLobby logs in and clicks the tile,
 * and from there everything goes through clicks on named nodes. Results are checked on both sides:
 * the nodes the player sees and the server's tables, account and jackpots.
 */
using Korval.Common;
using Korval.Lobby;
using Korval.Net;
using Korval.Practice;
using Korval.Reels;
using SkiaSharp;

namespace Korval.Tests.Lobby;

/// <summary>Adds two new games, with one line each on the client and on the server. The rest of the portal must support them without changes.</summary>
public sealed class NewGameTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so each test registers its game
    /// with a client of its own, and Dispose ends that client afterwards.
    /// </summary>
    private readonly TestClient client = TestClient.CreateFullClient();

    private TestHost Host => client.Host;

    public void Dispose() => client.Dispose();

    [Fact]
    public void A_newly_added_card_game_can_be_played_from_the_lobby()
    {
        // Both halves are registered before OpenFromLobby logs in. The second call passes the same
        // ServerKey, and its MaxSeats of 6 reaches QuietTable through settings.Game.
        SampleTable.Add(Host.Engine);
        client.Server.Add(new CardGame(SampleTable.Info.ServerKey, "Ba Lá", MaxSeats: 6, MinBalanceInBets: 1, static settings => new QuietTable(settings))
        {
            States = [new(2, "talk")],
        });

        OpenFromLobby(SampleTable.Info);
        // The button may not exist yet while the scene opens, so the condition treats a missing
        // node as "not yet" instead of failing.
        Host.AdvanceUntil(() => Host.Root.Find("TableList/quick") is { } quickButton && quickButton.Get<Button>().Usable, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        Host.AdvanceUntil(() => client.Games.Table is SampleTable, conditionDescription: "the table");
        Host.Advance(1);
        // Finding the account's seat at a QuietTable proves that the server used the factory given
        // above, not merely that the client opened some table.
        Assert.Contains(client.Server.TableManager.Tables, table => table is QuietTable && table.SeatOf(client.Account!) != null);

        Host.Click("chat");
        Host.Advance(1);
        Assert.Equal(SampleTable.Info.QuickChatTexts[0], Host.Find("quick messages/quick0").FindAll<Label>().First().Text);
        Host.PressKey(Key.Escape);
        Host.Advance(1);
        ClickAndWaitForScene("Sample/back", "TableList");
        ClickAndWaitForScene("TableList/back", "Lobby");
        // The scene name shows just the client's side. The location of the session shows that the
        // server has also taken the player away from the table.
        Assert.Equal("Lobby", client.Connection!.Session!.LocationPath);
    }

    [Fact]
    public void A_newly_added_slot_can_be_played_and_has_a_ranking()
    {
        client.Games.AddScreenGame(Orchard.Info, Orchard.MakeNode);
        client.Server.Add(new OrchardServerGame(client.Server));
        Host.Engine.Preferences.Set("needGuide", 2); // the player has already seen the guide

        OpenFromLobby(Orchard.Info);
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == Orchard.Info.Scene, conditionDescription: "the slot");
        Host.Advance(4);
        Host.Click("orchard/bets/bet 100");
        Host.Advance(1);
        Host.Click("strip/spin");
        Host.Advance(8);
        // A spin can win more than it costs, so the balance is checked for a change and not for a
        // loss.
        Assert.True(client.Account!.Gold != Accounts.InitialGold);
        ClickAndWaitForScene("orchard/back", "Lobby");

        // Both sides are read anew at each check, so the tile has to catch up with the server's
        // jackpot for the 10,000 bet even if that moves in the meantime. The GuestJackpot of
        // 1,000,000 in Info is a different figure from the server's starting 700 bets.
        Host.AdvanceUntil(() => Host.Root.FindAll<GameTile>().Single(static tile => tile.Game == Orchard.Info).Jackpot!.Amount == client.Server.Jackpots[Orchard.Info.ServerKey, 10_000], 20);
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Host.Click("chart/" + Orchard.Info.RankingKey);
        Host.AdvanceUntil(() => Host.Root.Find("chart/list/row") != null, conditionDescription: "the ranking");
    }

    /// <summary>
    /// Logs in, scrolls to the end of the tiles and clicks the one named after the game's Id. The
    /// game must be registered before this call.
    /// </summary>
    private void OpenFromLobby(GameInfo game)
    {
        client.LogIn();
        Host.Engine.Input.TurnWheel(new(800, 500), -20); // new games are at the end of the tiles
        Host.Advance(1);
        Host.Click("shelf/" + game.Id);
    }

    /// <summary>
    /// Waits for the scene by its name, then lets another second pass so that the next step meets a
    /// scene that has settled.
    /// </summary>
    private void ClickAndWaitForScene(string button, string scene)
    {
        Host.Click(button);
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == scene, conditionDescription: scene);
        Host.Advance(1);
    }

    /// <summary>A table at which nothing happens during a match.</summary>
    private sealed class QuietTable(TableSettings settings) : Korval.Practice.CardTable(settings, settings.Game.MaxSeats)
    {
        /// <summary>
        /// Announces the match without dealing anything. With MakeMoveFor empty as well, no move is
        /// made for a seat, and the board is a single zero byte whoever looks at it.
        /// </summary>
        protected override void Deal() => BroadcastMatchStart();
        protected override void MakeMoveFor(Seat seat) { }
        protected override void WriteBoard(OutgoingRequest message, Seat? viewer) => message.WriteByte(0);
    }

    /// <summary>
    /// The prefix of the slot machine's commands. A real game has its own; this one uses the commands of an existing slot machine.
    /// </summary>
    private const string Command = "EGYPT";

    /// <summary>
    /// The server half of the slot. It borrows the rules of PearlsSlot, but takes its keys from
    /// Orchard.Info and its prefix from Command, so that it answers to what Orchard sends.
    /// </summary>
    private sealed class OrchardServerGame(PracticeServer server)
        : LargeSlot(server, new(Orchard.Info.ServerKey, "Vườn Quả") { RankingKey = Orchard.Info.RankingKey, DataBundleName = Orchard.Info.Scene, InitialJackpotInBets = 700 }, Command, PearlsSlot.Rules, 100, 10_000)
    {
        // A bonus has no text and pays nothing here, which matches the client's HasBonus returning
        // false: neither half starts a bonus game.
        protected override string FormatBonus(int bonusSize) => "";
        protected override void AwardBonus(Session session, int bet, int bonusSize, bool isTrial) { }
    }

    private sealed class Orchard : SlotGame
    {
        public static readonly GameInfo Info = new("orchard", "Vườn Quả", "tiles/slot-machine", "#A4E084 #46984E #184832")
        {
            Scene = "Orchard",
            HasDownloadableData = true,
            ServerKey = "vuonqua",
            RankingKey = "slotmachine5",
            GuestJackpot = 1_000_000,
            RoundPictureLayout = (1.7f, 0),
        };

        /// <summary>
        /// This is the server's key, "vuonqua", and not the Id "orchard", which names the tile and
        /// the nodes.
        /// </summary>
        public override string Key => Info.ServerKey;
        protected override string CommandPrefix => NewGameTests.Command;
        protected override string Music => "";
        protected override string BonusGameKey => "";
        protected override string BonusGameName => "";
        protected override bool HasBonus(SlotSpinResult spin) => false;

        protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win)
        {
            yield return 1;
        }

        /// <summary>
        /// Naming the node after Info.Id is what makes paths such as "orchard/bets/bet 100" work.
        /// The artwork lists stay empty, symbols 0 to 8 are drawn as coin-1 to coin-9, and there is
        /// one white colour per pay line.
        /// </summary>
        public static Node MakeNode() => SlotLook.MakeNode(new Orchard(), new()
        {
            Name = Info.Id,
            Background = [],
            Cabinet = [],
            JackpotBoard = [],
            Panels = [],
            Reels = new() { Reels = SlotLook.MakeReels(), StopDelaySeconds = SlotLook.StopDelaySeconds, SymbolKindCount = 9, GetSymbolDrawing = static symbol => new ArtDrawing($"longcards/coin-{symbol + 1}") },
            LineColours = new([.. Enumerable.Repeat(SKColors.White, PayLines.Count)]),
        });
    }
}
