using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Cao Thấp: is the next card higher or lower? Each right guess raises the prize, a wrong one loses it, and three aces in
/// one round win the jackpot. An ace is the highest card, and no card is followed by one of its own rank.
/// </summary>
internal sealed class CaoThapGame : WindowGame
{
    /// <summary>What a request asks for: a guess, or a new round.</summary>
    private const int Higher = 0, Lower = 1, NewRound = 2;

    private const int RankCount = 13, DeckSize = 52, AcesForJackpot = 3, SecondsToGuess = 120, ShuffledCardCount = 20, BigWinMultiplier = 20;

    /// <summary>How much of a fair price is paid for a guess.</summary>
    private const double PayoutRate = 0.95;

    /// <summary>The last card has been seen when the server ends a round by itself.</summary>
    private const double EndDelaySeconds = 2.5;

    private static readonly int[] bets = [1_000, 10_000, 50_000];

    /// <summary>The player's round. It outlasts a cut link, and the program itself.</summary>
    private sealed class Play
    {
        public int Bet { get; set; }
        public long Prize { get; set; }
        public List<int> Cards { get; init; } = [];

        /// <summary>When the time for the present guess is over.</summary>
        public double Ends { get; set; }

        /// <summary>He has come back, and not to the game: nothing there shows him that his Gold still is in it.</summary>
        public bool IsForgotten { get; set; }
    }

    private sealed record RoundOutcome(long WinAmount, bool IsJackpot, long RoundNumber, bool IsBigWin);

    public CaoThapGame(PracticeServer server) : base(server, new("caothap", "Cao Thấp") { RankingKey = "caothap", Bets = bets, PrizeMultipliers = [0.9, 1.85, 2.8, 4.7], JackpotMultiplier = 25 })
    {
        server.OpenStakes.Add(player => PlayOf(player) is { Cards.Count: > 0 } play ? play.Bet : null);
        server.LoggedIn += session =>
        {
            ScheduleEndIfOver(session.Player); // a server that was killed could not do it
            PlayOf(session.Player).IsForgotten = true;
            server.Clock.After(PracticeServer.SecondsToLobby - 0.01, () => RemindOfRound(session)); // a match that goes on is more urgent, and the later word is seen
        };
        On("CAOTHAP.GET_INFO", SendInfo);
        On("CAOTHAP.START", Start);
        On("CAOTHAP.END_GAME", (player, _) =>
        {
            Play play = PlayOf(player.Player);
            if (play.Cards.Count < 2)
            {
                throw new RefusedException(play.Cards.Count == 0 ? "Không có phiên nào đang chơi." : "Đoán ít nhất một lần rồi mới nhận thưởng.");
            }

            RoundOutcome outcome = EndRound(player.Player);
            player.Reply("CAOTHAP.END_GAME", reply => WriteOutcome(reply, outcome));
        });
    }

    private Play PlayOf(Account player) => Server.Accounts.GetData<Play>(player);

    private void RemindOfRound(Session session)
    {
        if (session.Account is { } player && PlayOf(player) is { Cards.Count: > 0, IsForgotten: true } play && !IsOver(play))
        {
            session.Push("ALERT", message => message.WriteString($"Phiên Cao Thấp {play.Bet:N0} Gold của bạn chưa xong. Mở Cao Thấp để chơi tiếp."));
        }
    }

    // ---- the cards: thirteen for each suit, the ace first

    private static int RankValue(int card) => card % RankCount == 0 ? RankCount : card % RankCount;

    private static int[] Aces(Play play) => [.. play.Cards.Where(static card => card % RankCount == 0)];

    /// <summary>What can follow, and lies on one side of the present card.</summary>
    private static int[] WinningNextCards(Play play, int guess) =>
        [.. Enumerable.Range(0, DeckSize).Where(card => !play.Cards.Contains(card) && Math.Sign(RankValue(card) - RankValue(play.Cards[^1])) == (guess == Higher ? 1 : -1))];

    /// <summary>The prize after a right guess: the rarer, the more. Nothing where no card can make it right.</summary>
    private static long PrizeFor(Play play, int guess)
    {
        int right = WinningNextCards(play, guess).Length, all = right + WinningNextCards(play, 1 - guess).Length;
        return right == 0 ? 0 : Math.Clamp((long)(play.Prize * PayoutRate * all / right), play.Prize, int.MaxValue);
    }

    /// <summary>Nothing is left to guess: the round ends by itself.</summary>
    private static bool IsOver(Play play) => Aces(play).Length == AcesForJackpot || WinningNextCards(play, Higher).Length + WinningNextCards(play, Lower).Length == 0;

    // ---- what players ask

    private void SendInfo(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        Play play = PlayOf(player.Player);
        play.IsForgotten = false;
        player.Reply("CAOTHAP.GET_INFO", reply =>
        {
            reply.WriteList(bets, static (row, level) => row.WriteInt(level)).WriteInt((int)GetJackpot(bet)).WriteBool(play.Cards.Count > 0);
            if (play.Cards.Count > 0)
            {
                reply.WriteByte(play.Cards[^1]);
                WritePrizes(reply, play);
                reply.WriteByte(0).WriteInt(play.Bet).WriteInt(SecondsLeft(play));
            }
        });
    }

    // Who comes back late has all the time again.
    private int SecondsLeft(Play play) => IsOver(play) ? 0 : play.Ends - Clock.Now is > 1 and <= SecondsToGuess and var left ? (int)left : SecondsToGuess;

    private void Start(Session player, IncomingMessage request)
    {
        (int bet, int choice) = (request.ReadInt(), request.ReadByte());
        Play play = PlayOf(player.Player);
        switch (choice)
        {
            case NewRound when play.Cards.Count > 0:
                throw new RefusedException("Phiên trước chưa kết thúc.");
            case NewRound:
                BeginRound(player.Player, play, bet);
                DealCard(player, play, Random.Next(DeckSize));
                break;
            case Higher or Lower when play.Cards.Count > 0 && !IsOver(play):
                Guess(player, play, choice);
                break;
            default:
                throw new RefusedException("Không có phiên nào đang chơi."); // a guess never begins a round
        }
    }

    private void BeginRound(Account player, Play play, int bet)
    {
        if (!bets.Contains(bet))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(player, bet);
        ContributeToJackpot(bet, bet / 50);
        (play.Bet, play.Prize) = (bet, bet);
    }

    private void Guess(Session player, Play play, int guess)
    {
        long prize = PrizeFor(play, guess);
        int[] right = WinningNextCards(play, guess), cards = [.. right, .. WinningNextCards(play, 1 - guess)];
        int card = cards[Random.Next(cards.Length)];
        if (right.Contains(card))
        {
            play.Prize = prize;
            DealCard(player, play, card);
            return;
        }

        int[] aces = Aces(play);
        AddToHistory(player.Player, play.Bet, -play.Bet);
        play.Cards.Clear();
        player.Reply("CAOTHAP.START", reply => WriteTurn(reply, card, static prizes => prizes.WriteInt(0).WriteInt(0).WriteInt(0), aces, isLost: true, seconds: 0));
    }

    private void DealCard(Session player, Play play, int card)
    {
        play.Cards.Add(card);
        play.Ends = Clock.Now + SecondsToGuess;
        Server.Accounts.RequireSave(); // nobody gets another card for this one
        player.Reply("CAOTHAP.START", reply => WriteTurn(reply, card, prizes => WritePrizes(prizes, play), Aces(play), isLost: false, SecondsLeft(play)));
        ScheduleEndIfOver(player.Player);
    }

    private void ScheduleEndIfOver(Account player)
    {
        if (IsOver(player))
        {
            Clock.After(EndDelaySeconds, () => EndFinishedRound(player));
        }
    }

    private void EndFinishedRound(Account player)
    {
        if (IsOver(player))
        {
            RoundOutcome outcome = EndRound(player);
            Server.SessionOf(player)?.Push("CAOTHAP.END_GAME", message => WriteOutcome(message.WriteByte(0), outcome));
        }
    }

    private bool IsOver(Account player) => PlayOf(player) is { Cards.Count: > 0 } play && IsOver(play);

    /// <summary>Pays out a round.</summary>
    private RoundOutcome EndRound(Account player)
    {
        Play play = PlayOf(player);
        bool jackpot = Aces(play).Length == AcesForJackpot, big = !jackpot && play.Prize >= BigWinMultiplier * play.Bet;
        Pay(player, play.Prize);
        long won = play.Prize + (jackpot ? PayJackpot(play.Bet, player) : 0);
        if (big)
        {
            AddToGloryBoard(player, play.Bet, won);
        }

        long number = AddToHistory(player, play.Bet, won - play.Bet);
        play.Cards.Clear();
        return new(won, jackpot, number, big);
    }

    // ---- writing

    private static void WritePrizes(OutgoingRequest message, Play play) =>
        message.WriteInt((int)play.Prize).WriteInt((int)PrizeFor(play, Higher)).WriteInt((int)PrizeFor(play, Lower));

    private void WriteTurn(OutgoingRequest reply, int card, Action<OutgoingRequest> writePrizes, int[] aces, bool isLost, int seconds)
    {
        reply.WriteByte(card);
        writePrizes(reply);
        reply.WriteList(aces, static (row, ace) => row.WriteInt(ace))
            .WriteByteList([.. Enumerable.Range(0, ShuffledCardCount).Select(_ => Random.Next(DeckSize))])
            .WriteBool(isLost).WriteInt(seconds);
    }

    private static void WriteOutcome(OutgoingRequest message, RoundOutcome outcome) =>
        message.WriteInt((int)Math.Min(outcome.WinAmount, int.MaxValue)).WriteBool(outcome.IsJackpot).WriteLong(outcome.RoundNumber).WriteBool(outcome.IsBigWin);
}
