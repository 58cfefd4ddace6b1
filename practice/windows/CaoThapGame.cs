using System.Text.Json.Serialization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Cao Thấp: the player guesses whether the next card is higher or lower. A correct guess raises the prize, a wrong one loses it, and
/// three aces in one round win the jackpot. The ace is the highest card. The next card never has the same rank.
/// </summary>
internal sealed class CaoThapGame : WindowGame
{
    private const int RankCount = 13, DeckSize = 52, AcesForJackpot = 3, BigWinMultiplier = 20;
    private const int GuessSeconds = 120, ShuffleAnimationCardCount = 20;

    /// <summary>The fraction of the fair prize that a correct guess pays.</summary>
    private const double PayoutRate = 0.95;

    /// <summary>The delay before the server ends a round by itself, so that the player can see the last card.</summary>
    private const double RoundEndDelaySeconds = 2.5;

    private static readonly int[] bets = [1_000, 10_000, 50_000];

    /// <summary>The choices that a request can contain.</summary>
    private enum Choice { Higher, Lower, NewRound }

    /// <summary>
    /// A player's round. It has no cards if none is running. It continues after a lost connection and after a restart of the server.
    /// </summary>
    private sealed class Play
    {
        [JsonInclude] public int Bet { get; private set; }
        [JsonInclude] public long Prize { get; private set; }
        public List<int> Cards { get; init; } = [];

        /// <summary>When the time for the current guess ends, on the server's clock.</summary>
        [JsonInclude] public double Ends { get; private set; }

        /// <summary>Whether the player has logged in again and not opened this game since. The server then reminds them of the round.</summary>
        public bool IsForgotten { get; set; }

        public void Begin(int bet)
        {
            Bet = bet;
            Prize = bet;
        }

        /// <summary>Called before the card of a correct guess is added.</summary>
        public void RaisePrize(Choice guess) => Prize = GetPrize(guess);

        public void AddCard(int card, double endTime)
        {
            Cards.Add(card);
            Ends = endTime;
        }

        public void End() => Cards.Clear();

        public int[] GetAces() => [.. Cards.Where(static card => card % RankCount == 0)];

        /// <summary>Returns the cards that can come next and make a guess correct.</summary>
        public int[] GetWinningCards(Choice guess)
        {
            int lastRank = GetRankValue(Cards[^1]);
            int winningSign = guess == Choice.Higher ? 1 : -1;
            IEnumerable<int> remainingCards = Enumerable.Range(0, DeckSize).Where(card => !Cards.Contains(card));
            return [.. remainingCards.Where(card => Math.Sign(GetRankValue(card) - lastRank) == winningSign)];
        }

        /// <summary>Returns the prize after a correct guess; 0 if the guess cannot be correct. A less likely guess wins more.</summary>
        public long GetPrize(Choice guess)
        {
            int winningCardCount = GetWinningCards(guess).Length;
            int possibleCardCount = GetWinningCards(Choice.Higher).Length + GetWinningCards(Choice.Lower).Length;
            return winningCardCount == 0
                ? 0
                : Math.Clamp((long)(Prize * PayoutRate * possibleCardCount / winningCardCount), Prize, int.MaxValue);
        }

        /// <summary>Whether the player has three aces or cannot guess again. The server then ends the round by itself.</summary>
        public bool IsComplete() => Cards.Count > 0
            && (GetAces().Length == AcesForJackpot || GetWinningCards(Choice.Higher).Length + GetWinningCards(Choice.Lower).Length == 0);

        // Cards are numbered suit by suit. Each suit has thirteen cards and begins with the ace.
        private static int GetRankValue(int card) => card % RankCount == 0 ? RankCount : card % RankCount;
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
            ScheduleRoundEndIfComplete(session.Player); // if the server was killed, it may not have paid a complete round
            GetPlay(session.Player).IsForgotten = true;

            // This reminder is sent shortly before that of a running card game: clients show only the last message, and the card game is
            // more urgent.
            server.Clock.After(PracticeServer.LobbyLoadSeconds - 0.01, () => SendRoundReminder(session));
        };
        On("CAOTHAP.GET_INFO", SendInfo);
        On("CAOTHAP.START", HandleChoice);
        On("CAOTHAP.END_GAME", (session, _) => CollectPrize(session));
    }

    private Play GetPlay(Account player) => Server.Accounts.GetData<Play>(player);

    private void SendRoundReminder(Session session)
    {
        if (session.Account is { } player && GetPlay(player) is { Cards.Count: > 0, IsForgotten: true } play && !play.IsComplete())
        {
            session.SendEvent("ALERT", message => message
                .WriteString($"Phiên Cao Thấp {play.Bet:N0} Gold của bạn chưa xong. Mở Cao Thấp để chơi tiếp."));
        }
    }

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

    private void HandleChoice(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        Choice choice = (Choice)request.ReadByte();
        Play play = GetPlay(session.Player);
        switch (choice)
        {
            case Choice.NewRound when play.Cards.Count > 0:
                throw new RefusedException("Phiên trước chưa kết thúc.");
            case Choice.NewRound:
                BeginRound(session.Player, play, bet);
                DealCard(session, play, Random.Next(DeckSize));
                break;
            case Choice.Higher or Choice.Lower when play.Cards.Count > 0 && !play.IsComplete():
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
        play.Begin(bet);
    }

    private void HandleGuess(Session session, Play play, Choice guess)
    {
        int[] winningCards = play.GetWinningCards(guess);
        int[] possibleCards = [.. winningCards, .. play.GetWinningCards(guess == Choice.Higher ? Choice.Lower : Choice.Higher)];
        int card = possibleCards[Random.Next(possibleCards.Length)];
        if (winningCards.Contains(card))
        {
            play.RaisePrize(guess);
            DealCard(session, play, card);
            return;
        }

        int[] aces = play.GetAces();
        AddToHistory(session.Player, play.Bet, -play.Bet);
        play.End();
        SendTurn(session, card, aces, play: null);
    }

    private void DealCard(Session session, Play play, int card)
    {
        play.AddCard(card, Clock.Now + GuessSeconds);
        Server.Accounts.RequireSave(); // otherwise, after a crash, the server would draw another card for the same guess
        SendTurn(session, card, play.GetAces(), play);
        ScheduleRoundEndIfComplete(session.Player);
    }

    private void CollectPrize(Session session)
    {
        int cardCount = GetPlay(session.Player).Cards.Count;
        if (cardCount < 2)
        {
            throw new RefusedException(cardCount == 0 ? "Không có phiên nào đang chơi." : "Đoán ít nhất một lần rồi mới nhận thưởng.");
        }

        RoundOutcome outcome = EndRound(session.Player);
        session.Reply("CAOTHAP.END_GAME", reply => WriteOutcome(reply, outcome));
    }

    // ---- end of a round

    private void ScheduleRoundEndIfComplete(Account player)
    {
        if (GetPlay(player).IsComplete())
        {
            Clock.After(RoundEndDelaySeconds, () => EndCompleteRound(player));
        }
    }

    // The player can have collected the prize during the delay.
    private void EndCompleteRound(Account player)
    {
        if (GetPlay(player).IsComplete())
        {
            RoundOutcome outcome = EndRound(player);
            Server.FindSession(player)?.SendEvent("CAOTHAP.END_GAME", message => WriteOutcome(message.WriteByte(0), outcome));
        }
    }

    /// <summary>Ends a round and pays its prize.</summary>
    private RoundOutcome EndRound(Account player)
    {
        Play play = GetPlay(player);
        bool isJackpot = play.GetAces().Length == AcesForJackpot;
        bool isBigWin = !isJackpot && play.Prize >= BigWinMultiplier * play.Bet;
        long winAmount = PayPrize(player, play.Bet, play.Prize, isBigWin, isJackpot);
        long roundNumber = AddToHistory(player, play.Bet, winAmount - play.Bet);
        play.End();
        return new(winAmount, isJackpot, roundNumber, isBigWin);
    }

    // ---- message formats

    // A player who returns after the time has run out gets the full time again.
    private int GetRemainingSeconds(Play play)
    {
        if (play.IsComplete())
        {
            return 0;
        }

        double remainingSeconds = play.Ends - Clock.Now;
        return remainingSeconds is > 1 and <= GuessSeconds ? (int)remainingSeconds : GuessSeconds;
    }

    private static void WritePrizes(OutgoingRequest message, Play? play) => message
        .WriteInt((int)(play?.Prize ?? 0))
        .WriteInt((int)(play?.GetPrize(Choice.Higher) ?? 0))
        .WriteInt((int)(play?.GetPrize(Choice.Lower) ?? 0));

    /// <param name="aces">The aces of the round, without a losing card.</param>
    /// <param name="play">The running round; null if the card has lost it.</param>
    private void SendTurn(Session session, int card, int[] aces, Play? play) => session.Reply("CAOTHAP.START", reply =>
    {
        reply.WriteByte(card);
        WritePrizes(reply, play);
        reply.WriteList(aces, static (row, ace) => row.WriteInt(ace))
            .WriteByteList([.. Enumerable.Range(0, ShuffleAnimationCardCount).Select(_ => Random.Next(DeckSize))])
            .WriteBool(play == null).WriteInt(play == null ? 0 : GetRemainingSeconds(play));
    });

    private static void WriteOutcome(OutgoingRequest message, RoundOutcome outcome) => message
        .WriteInt((int)Math.Min(outcome.WinAmount, int.MaxValue)).WriteBool(outcome.IsJackpot)
        .WriteLong(outcome.RoundNumber).WriteBool(outcome.IsBigWin);
}
