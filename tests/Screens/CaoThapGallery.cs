/*
 * Lists the pictures and films of the Cao Thấp window. CreateEntry logs in, opens the window and
 * runs the entry's steps, which start a game and guess by clicking the arrows. Most games are
 * dealt by the practice server, and the helpers play them by reading the prizes on the screen.
 * WinJackpot instead deals the cards of jackpotTurns itself and then sends the end of the game.
 */
using Korval.Common;
using Korval.Games.CaoThap;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The mini game Cao Thấp, from the first card to the prize. The practice server deals the same cards in each run.</summary>
internal static class CaoThapGallery
{
    /// <summary>
    /// Used while Entries is being built, so it must stay above that list. Static fields are set in
    /// the order of the text.
    /// </summary>
    private static readonly Engine.Box windowArea = Engine.Box.OnCanvas(473, 140, 760, 640);

    // 5♥ A♥ 9♣ 3♦ A♠ 7♦ K♣ A♦. Each row has a card, the prize so far, and the prize after a correct guess that the next card is higher or lower.
    private static readonly (int Card, int Prize, int PrizeIfHigher, int PrizeIfLower)[] jackpotTurns =
    [
        (4, 1_000, 1_266, 3_800), (0, 1_266, 0, 1_266), (34, 1_266, 2_911, 2_049), (15, 2_049, 2_136, 21_898),
        (39, 2_136, 0, 2_136), (19, 2_136, 3_490, 4_847), (38, 3_490, 69_625, 3_490), (13, 69_625, 0, 0),
    ];

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("caothap-start", static _ => { }),
        CreateEntry("caothap-shuffle", static host => StartGame(host, 0.4)),
        CreateEntry("caothap", static host => MakeCorrectGuesses(host, 5)),
        CreateEntry("caothap-won", static host => CollectPrize(host, 6, 2)),
        CreateEntry("caothap-jackpot", static _ => { }, WinJackpot),
        CreateEntry("caothap-lost", static host =>
        {
            StartGame(host);
            // The condition itself plays: each check makes a guess and lets 1.7 seconds pass,
            // until one is wrong. The limit ends the wait if no guess fails.
            host.AdvanceUntil(() => !MakeLikelierGuess(host), maxSeconds: 60);
        }),
        CreateEntry("caothap-time", static host => StartGame(host, 92)),
        CreateEntry("caothap-guide", static host =>
        {
            host.Click("Windows/caothap/guide button");
            host.Advance(0.5);
        }),
        CreateEntry("film-caothap-guess", static host =>
        {
            StartGame(host);
            host.Click("higher/arrow");
            host.Advance(0.95);
        }) with { Film = new(0.75, windowArea) },
        CreateEntry("film-caothap-won", static host => CollectPrize(host, 6, 0.05)) with { Film = new(1.15, windowArea) },
    ];

    /// <summary>
    /// afterOpening gets the host alone. finalStep runs after it and gets the whole client, for
    /// steps that need the server or the connection.
    /// </summary>
    private static GalleryEntry CreateEntry(string name, Action<TestHost> afterOpening, Action<TestClient>? finalStep = null) => new(name, client =>
    {
        client.LogIn();
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        client.Host.Advance(0.6);
        afterOpening(client.Host);
        finalStep?.Invoke(client);
    }, UsesFullClient: true);

    /// <summary>
    /// The start and seven guesses ask for a card eight times, which uses up the eight rows. The
    /// prize of a row is the one promised for the right guess before it: 5♥ offers 1_266 for
    /// higher, the ace follows, and its row begins with 1_266.
    /// </summary>
    private static void WinJackpot(TestClient client)
    {
        int dealtCount = 0;
        client.Server.OnPlayerCommand("CAOTHAP.START", (player, _) =>
        {
            (int card, int prize, int higher, int lower) = jackpotTurns[dealtCount++];
            // dealtCount has already been raised, so the card just dealt is included. With the
            // fifth card the list is 0 and 39, the aces of hearts and spades.
            int[] aces = [.. jackpotTurns.Take(dealtCount).Select(static turn => turn.Card).Where(static card => card % 13 == 0)];
            player.Reply("CAOTHAP.START", reply => reply.WriteByte(card).WriteInt(prize).WriteInt(higher).WriteInt(lower)
                .WriteList(aces, static (row, ace) => row.WriteInt(ace)).WriteByteList([card]).WriteBool(false).WriteInt(dealtCount < jackpotTurns.Length ? 120 : 0));
        });
        StartGame(client.Host);
        // Pairs each card with the next one, so eight rows give seven guesses, and all of them are
        // right.
        foreach ((int nextRank, int rank) in jackpotTurns.Zip(jackpotTurns.Skip(1), static (turn, nextTurn) => (GetRank(nextTurn.Card), GetRank(turn.Card))))
        {
            client.Host.Click(nextRank > rank ? "higher/arrow" : "lower/arrow");
            client.Host.Advance(1.7);
        }

        // The handler above deals cards but does not end a game, so the end is sent here as an
        // event. The amount is 26_486 + 69_625 = 96_111, where 69_625 is the prize of the last
        // row.
        client.Connection!.Session!.SendEvent("CAOTHAP.END_GAME", static message => message.WriteByte(0).WriteInt(26_486 + 69_625).WriteByte(1).WriteLong(1_482_007).WriteByte(0));
        client.Host.Advance(2);

        // The ace counts as the highest card: 0, 13 and 39 give 13, while a king, 38, gives 12 and
        // a five, 4, gives 4.
        static int GetRank(int card) => card % 13 == 0 ? 13 : card % 13;
    }

    private static void StartGame(TestHost host, double waitSeconds = 1.8)
    {
        host.Click("start");
        host.Advance(waitSeconds);
    }

    /// <summary>Guesses "higher" or "lower", whichever is likelier. Returns whether the guess was correct.</summary>
    private static bool MakeLikelierGuess(TestHost host)
    {
        Engine.Button higher = host.Find("higher/arrow").Get<Engine.Button>(), lower = host.Find("lower/arrow").Get<Engine.Button>();
        // The smaller prize belongs to the likelier guess. For 5♥, higher pays 1,266 and lower
        // 3,800, so higher is clicked. When one arrow is unusable, as after an ace, the other is
        // taken; equal prizes give lower.
        host.Click(!lower.Usable || higher.Usable && GetPrize(host, "higher") < GetPrize(host, "lower") ? higher.Node : lower.Node);
        host.Advance(1.7);
        // A wrong guess ends the game and leaves both arrows unusable. The 1.7 seconds before this
        // must cover the turning of the card, or the arrows are read too early.
        return higher.Usable || lower.Usable;
    }

    private static long GetPrize(TestHost host, string guess) => AppUtil.ParseThousands(host.Find(guess + "/pays/gold").Get<Engine.Label>().Text);

    /// <summary>Makes the given number of correct guesses in a row. After a wrong guess, a new game starts and the count begins at 0.</summary>
    private static void MakeCorrectGuesses(TestHost host, int correctGuesses)
    {
        StartGame(host);
        for (int i = 0; i < correctGuesses; i++)
        {
            if (!MakeLikelierGuess(host))
            {
                host.Advance(2);
                StartGame(host);
                // The loop adds 1 before its next round, so -1 makes the count begin at 0 again.
                i = -1;
            }
        }
    }

    private static void CollectPrize(TestHost host, int correctGuesses, double waitSeconds)
    {
        MakeCorrectGuesses(host, correctGuesses);
        host.Click("collect");
        host.Advance(waitSeconds);
    }
}
