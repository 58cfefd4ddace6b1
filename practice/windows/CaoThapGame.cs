using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Cao Thấp: the player guesses whether the next card is higher or lower. A correct guess raises the prize, a wrong one loses it, and
/// three aces in one round win the jackpot. The ace is the highest card. The next card never has the same rank.
/// </summary>
internal sealed class CaoThapGame : WindowGame
{
    /// <summary>The choices that a request can contain.</summary>
    private const int HigherChoice = 0, LowerChoice = 1, NewRoundChoice = 2;

    private const int RankCount = 13, DeckSize = 52, AcesForJackpot = 3, BigWinMultiplier = 20;
    private const int GuessSeconds = 120, ShuffleAnimationCardCount = 20;

    /// <summary>The fraction of the fair prize that a correct guess pays.</summary>
    private const double PayoutRate = 0.95;

    /// <summary>The delay before the server ends a round by itself, so that the player can see the last card.</summary>
    private const double RoundEndDelaySeconds = 2.5;

    private static readonly int[] bets = [1_000, 10_000, 50_000];

    /// <summary>A player's round. It continues after a lost connection and after a restart of the server.</summary>
    private sealed class Play
    {
        public int Bet { get; set; }
        public long Prize { get; set; }
        public List<int> Cards { get; init; } = [];

        /// <summary>When the time for the current guess ends, on the server's clock.</summary>
        public double Ends { get; set; }

        /// <summary>Whether the player has logged in again and not opened this game since. The server then reminds them of the round.</summary>
        public bool IsForgotten { get; set; }
    }

    private sealed record RoundOutcome(long WinAmount, bool IsJackpot, long RoundNumber, bool IsBigWin);

    public CaoThapGame(PracticeServer server)
        : base(server, new("caothap", "Cao Thấp")
        {
            RankingKey = "caothap",
            Bets = bets,
            PrizeMultipliers = [0.9, 1.85, 2.8, 4.7],
            InitialJackpotInBets = 25,
        })
    {
        server.Cashier.AddStakeLookup(player => GetPlay(player) is { Cards.Count: > 0 } play ? play.Bet : null);
        server.LoggedIn += session =>
        {
            ScheduleRoundEndIfOver(session.Player); // if the server was killed, it may not have paid a finished round
            GetPlay(session.Player).IsForgotten = true;

            // This reminder is sent shortly before that of a running card game: clients show only the last message, and the card game is
            // more urgent.
            server.Clock.After(PracticeServer.LobbyLoadSeconds - 0.01, () => SendRoundReminder(session));
        };
        On("CAOTHAP.GET_INFO", SendInfo);
        On("CAOTHAP.START", HandleChoice);
        On("CAOTHAP.END_GAME", (session, _) =>
        {
            Play play = GetPlay(session.Player);
            if (play.Cards.Count < 2)
            {
                throw new RefusedException(play.Cards.Count == 0
                    ? "Không có phiên nào đang chơi."
                    : "Đoán ít nhất một lần rồi mới nhận thưởng.");
            }

            RoundOutcome outcome = EndRound(session.Player);
            session.Reply("CAOTHAP.END_GAME", reply => WriteOutcome(reply, outcome));
        });
    }

    private Play GetPlay(Account player) => Server.Accounts.GetData<Play>(player);

    private void SendRoundReminder(Session session)
    {
        if (session.Account is { } player && GetPlay(player) is { Cards.Count: > 0, IsForgotten: true } play && !IsRoundOver(play))
        {
            session.SendEvent("ALERT", message => message
                .WriteString($"Phiên Cao Thấp {play.Bet:N0} Gold của bạn chưa xong. Mở Cao Thấp để chơi tiếp."));
        }
    }

    // ---- cards

    // Cards are numbered suit by suit. Each suit has thirteen cards and begins with the ace.
    private static int GetRankValue(int card) => card % RankCount == 0 ? RankCount : card % RankCount;

    private static int[] GetAces(Play play) => [.. play.Cards.Where(static card => card % RankCount == 0)];

    /// <summary>Returns the cards that can come next and make a guess correct.</summary>
    private static int[] GetWinningCards(Play play, int guess)
    {
        int lastRank = GetRankValue(play.Cards[^1]);
        int winningSign = guess == HigherChoice ? 1 : -1;
        IEnumerable<int> remainingCards = Enumerable.Range(0, DeckSize).Where(card => !play.Cards.Contains(card));
        return [.. remainingCards.Where(card => Math.Sign(GetRankValue(card) - lastRank) == winningSign)];
    }

    /// <summary>Returns the prize after a correct guess; 0 if the guess cannot be correct. A less likely guess wins more.</summary>
    private static long GetPrize(Play play, int guess)
    {
        int winningCardCount = GetWinningCards(play, guess).Length;
        int possibleCardCount = winningCardCount + GetWinningCards(play, 1 - guess).Length;
        return winningCardCount == 0
            ? 0
            : Math.Clamp((long)(play.Prize * PayoutRate * possibleCardCount / winningCardCount), play.Prize, int.MaxValue);
    }

    /// <summary>Whether the player has three aces or cannot guess again. The server then ends the round by itself.</summary>
    private static bool IsRoundOver(Play play) => GetAces(play).Length == AcesForJackpot
        || GetWinningCards(play, HigherChoice).Length + GetWinningCards(play, LowerChoice).Length == 0;

    // ---- commands

    private void SendInfo(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        Play play = GetPlay(session.Player);
        play.IsForgotten = false;
        session.Reply("CAOTHAP.GET_INFO", reply =>
        {
            reply.WriteList(bets, static (row, option) => row.WriteInt(option))
                .WriteInt((int)GetJackpot(bet)).WriteBool(play.Cards.Count > 0);
            if (play.Cards.Count > 0)
            {
                reply.WriteByte(play.Cards[^1]);
                WritePrizes(reply, play);
                reply.WriteByte(0).WriteInt(play.Bet).WriteInt(GetRemainingSeconds(play));
            }
        });
    }

    // A player who returns after the time has run out gets the full time again.
    private int GetRemainingSeconds(Play play)
    {
        if (IsRoundOver(play))
        {
            return 0;
        }

        double remainingSeconds = play.Ends - Clock.Now;
        return remainingSeconds is > 1 and <= GuessSeconds ? (int)remainingSeconds : GuessSeconds;
    }

    private void HandleChoice(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int choice = request.ReadByte();
        Play play = GetPlay(session.Player);
        switch (choice)
        {
            case NewRoundChoice when play.Cards.Count > 0:
                throw new RefusedException("Phiên trước chưa kết thúc.");
            case NewRoundChoice:
                BeginRound(session.Player, play, bet);
                DealCard(session, play, Random.Next(DeckSize));
                break;
            case HigherChoice or LowerChoice when play.Cards.Count > 0 && !IsRoundOver(play):
                HandleGuess(session, play, choice);
                break;
            default:
                throw new RefusedException("Không có phiên nào đang chơi."); // a guess without a round must not start one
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
        play.Bet = bet;
        play.Prize = bet;
    }

    private void HandleGuess(Session session, Play play, int guess)
    {
        long prize = GetPrize(play, guess);
        int[] winningCards = GetWinningCards(play, guess);
        int[] possibleCards = [.. winningCards, .. GetWinningCards(play, 1 - guess)];
        int card = possibleCards[Random.Next(possibleCards.Length)];
        if (winningCards.Contains(card))
        {
            play.Prize = prize;
            DealCard(session, play, card);
            return;
        }

        int[] aces = GetAces(play);
        AddToHistory(session.Player, play.Bet, -play.Bet);
        play.Cards.Clear();
        session.Reply("CAOTHAP.START", reply =>
            WriteTurn(reply, card, static prizes => prizes.WriteInt(0).WriteInt(0).WriteInt(0), aces, isLost: true, seconds: 0));
    }

    private void DealCard(Session session, Play play, int card)
    {
        play.Cards.Add(card);
        play.Ends = Clock.Now + GuessSeconds;
        Server.Accounts.RequireSave(); // otherwise, after a crash, the server would draw another card for the same guess
        session.Reply("CAOTHAP.START", reply =>
            WriteTurn(reply, card, prizes => WritePrizes(prizes, play), GetAces(play), isLost: false, GetRemainingSeconds(play)));
        ScheduleRoundEndIfOver(session.Player);
    }

    private void ScheduleRoundEndIfOver(Account player)
    {
        if (IsRoundOver(player))
        {
            Clock.After(RoundEndDelaySeconds, () => EndFinishedRound(player));
        }
    }

    private void EndFinishedRound(Account player)
    {
        if (IsRoundOver(player))
        {
            RoundOutcome outcome = EndRound(player);
            Server.FindSession(player)?.SendEvent("CAOTHAP.END_GAME", message => WriteOutcome(message.WriteByte(0), outcome));
        }
    }

    private bool IsRoundOver(Account player) => GetPlay(player) is { Cards.Count: > 0 } play && IsRoundOver(play);

    /// <summary>Ends a round and pays its prize.</summary>
    private RoundOutcome EndRound(Account player)
    {
        Play play = GetPlay(player);
        bool isJackpot = GetAces(play).Length == AcesForJackpot;
        bool isBigWin = !isJackpot && play.Prize >= BigWinMultiplier * play.Bet;
        Pay(player, play.Prize);
        long winAmount = play.Prize + (isJackpot ? PayJackpot(play.Bet, player) : 0);
        if (isBigWin)
        {
            AddBigWin(player, play.Bet, winAmount);
        }

        long roundNumber = AddToHistory(player, play.Bet, winAmount - play.Bet);
        play.Cards.Clear();
        return new(winAmount, isJackpot, roundNumber, isBigWin);
    }

    // ---- message formats

    private static void WritePrizes(OutgoingRequest message, Play play) =>
        message.WriteInt((int)play.Prize).WriteInt((int)GetPrize(play, HigherChoice)).WriteInt((int)GetPrize(play, LowerChoice));

    private void WriteTurn(OutgoingRequest reply, int card, Action<OutgoingRequest> writePrizes, int[] aces, bool isLost, int seconds)
    {
        reply.WriteByte(card);
        writePrizes(reply);
        reply.WriteList(aces, static (row, ace) => row.WriteInt(ace))
            .WriteByteList([.. Enumerable.Range(0, ShuffleAnimationCardCount).Select(_ => Random.Next(DeckSize))])
            .WriteBool(isLost).WriteInt(seconds);
    }

    private static void WriteOutcome(OutgoingRequest message, RoundOutcome outcome) => message
        .WriteInt((int)Math.Min(outcome.WinAmount, int.MaxValue)).WriteBool(outcome.IsJackpot)
        .WriteLong(outcome.RoundNumber).WriteBool(outcome.IsBigWin);
}
