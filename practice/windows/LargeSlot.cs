using Korval.Net;

namespace Korval.Practice;

/// <summary>A slot with its own screen. It has free spins, a bonus game and one jackpot for each bet.</summary>
public abstract class LargeSlot : WindowGame
{
    // MaxAwardPerSpin limits how many free spins, and how large a bonus game, a single spin can win.
    private const int JackpotContributionDivisor = 50, BigWinMultiplier = 10, MaxAwardPerSpin = 99;

    /// <summary>A player's free spins. They use the bet and the lines of the spin that won them.</summary>
    private sealed class FreeSpins
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public int[] Lines { get; set => field = [.. value.Where(IsValidLine)]; } = [];

        /// <summary>Returns what is played instead of the player's order: a free spin, if there is one.</summary>
        public SpinOrder ApplyTo(SpinOrder order) => Left > 0
            ? order with { Bet = Bet > 0 ? Bet : order.Bet, Lines = Lines, IsFree = true } // free spins from older files contain no bet
            : order;

        /// <summary>Called after each spin, which can have used one free spin and won others.</summary>
        public void OnSpun(SpinOrder order, int awardedSpins)
        {
            Left += awardedSpins - (order.IsFree ? 1 : 0);
            Bet = order.Bet;
            Lines = order.Lines;
        }
    }

    private sealed class AllFreeSpins
    {
        /// <summary>The free spins by game code. If each bet has its own free spins, the key also contains the bet.</summary>
        public Dictionary<string, FreeSpins> Games { get; init; } = [];
    }

    /// <param name="Bet">The bet for each line.</param>
    private sealed record SpinOrder(int Bet, int[] Lines, bool IsTrial, bool IsFree)
    {
        public int Price => IsTrial || IsFree ? 0 : Bet * Lines.Length;
    }

    private sealed record SpinResult(int[] Cells, WinningLine[] WinningLines)
    {
        /// <summary>The Gold won on all lines, as a multiple of the line bet. The jackpot is not included.</summary>
        public int Multiplier { get; init; }
        public bool IsBigWin { get; init; }
        public bool IsJackpot { get; init; }
        public int FreeSpins { get; init; }

        /// <summary>See <see cref="AwardBonus"/>. 0 if the spin has not won the bonus game.</summary>
        public int BonusSize { get; init; }
    }

    private static bool IsValidLine(int line) => line >= 0 && line < SlotRules.RowsByLine.Length;

    private readonly string command;
    private readonly SlotRules rules;
    private readonly int[] bets;

    /// <summary>Free spins that were won in trial mode. They pay nothing and are not saved.</summary>
    private readonly Dictionary<Account, FreeSpins> trialFreeSpins = [];

    /// <param name="server">The server that runs the game.</param>
    /// <param name="command">The prefix of the slot's commands.</param>
    /// <param name="rules">The symbols and their prizes.</param>
    /// <param name="bets">The possible bets for one line, in the order in which clients offer them.</param>
    protected LargeSlot(PracticeServer server, WindowGameInfo game, string command, SlotRules rules, params int[] bets)
        : base(server, game with
        {
            Bets = bets,
            PrizeMultipliers =
            [
                .. rules.Symbols
                    .Where(static symbol => symbol.PrizeType == SlotPrizeType.Gold)
                    .Select(static symbol => (double)symbol.PrizeForFour),
            ],
        })
    {
        this.command = command;
        this.rules = rules;
        this.bets = bets;
        On(command + ".GET_INFO", (session, _) => session.Reply(command + ".GET_INFO", WriteInfo));
        On(command + ".GET_INFO_DETAIL", SendBetInfo);
        On(command + ".START", Spin);
        RegisterBigWinsCommand(command + ".GLORY_BOARD");
    }

    /// <summary>Returns the text for a bonus prize in the game's guide.</summary>
    /// <param name="bonusSize">The number of plays or, in some bonus games, the factor for all prizes.</param>
    protected abstract string FormatBonus(int bonusSize);

    protected virtual string FormatFreeSpins(int spins) => $"{spins} lượt quay";

    /// <summary>Called when a spin has won the bonus game.</summary>
    /// <param name="bonusSize">The number of plays or, in some bonus games, the factor for all prizes.</param>
    protected abstract void AwardBonus(Session session, int bet, int bonusSize, bool isTrial);

    /// <summary>Returns the bet to show in the history. This is normally the price of the spin.</summary>
    protected virtual int GetHistoryStake(int bet, int stake) => stake;

    /// <summary>Whether each bet has its own free spins. Otherwise the player has one number of free spins for all bets.</summary>
    protected virtual bool HasFreeSpinsPerBet => true;

    private FreeSpins GetFreeSpins(Account player, int bet)
    {
        Dictionary<string, FreeSpins> freeSpinsByKey = Server.Accounts.GetData<AllFreeSpins>(player).Games;
        string key = HasFreeSpinsPerBet ? $"{Info.Code} {bet}" : Info.Code;
        if (!freeSpinsByKey.TryGetValue(key, out FreeSpins? freeSpins))
        {
            freeSpins = new();
            freeSpinsByKey[key] = freeSpins;
        }

        return freeSpins;
    }

    // Lists the prizes from the most valuable symbol to the least, and for each symbol from five in a row to three.
    private void WriteInfo(OutgoingRequest reply)
    {
        reply.WriteList(bets, static (row, bet) => row.WriteInt(bet));
        (int Symbol, int Count)[] prizes =
        [
            .. from symbol in Enumerable.Range(0, rules.Symbols.Count).Reverse()
               from count in new[] { 5, 4, 3 }
               select (symbol, count),
        ];
        reply.WriteList(prizes, (row, prize) => row
            .WriteByte(prize.Symbol + 1).WriteByte(prize.Count).WriteString(FormatPrize(rules.Symbols[prize.Symbol], prize.Count)));
    }

    private string FormatPrize(SlotSymbol symbol, int count) => symbol[count] == SlotSymbol.JackpotPrize ? "Nổ hũ" : symbol.PrizeType switch
    {
        SlotPrizeType.FreeSpins => FormatFreeSpins(symbol[count]),
        SlotPrizeType.Bonus => FormatBonus(symbol[count]),
        _ => $"x {symbol[count]:N0}",
    };

    private void SendBetInfo(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        FreeSpins freeSpins = GetFreeSpins(session.Player, bet);
        session.Reply(command + ".GET_INFO_DETAIL", reply => reply
            .WriteInt(freeSpins.Left).WriteInt((int)GetJackpot(bet))
            .WriteString(freeSpins.Left > 0 ? string.Join('-', freeSpins.Lines) : "").WriteInt(bet));
    }

    // ---- spins

    private void Spin(Session session, IncomingMessage request)
    {
        Account player = session.Player;
        SpinOrder requestedSpin = ReadOrder(request);
        FreeSpins freeSpins = requestedSpin.IsTrial
            ? GetTrialFreeSpins(player, requestedSpin)
            : GetFreeSpins(player, requestedSpin.Bet);
        SpinOrder order = freeSpins.ApplyTo(requestedSpin);
        if (order.Price > 0)
        {
            Take(player, order.Price);
            ContributeToJackpot(order.Bet, order.Price / JackpotContributionDivisor);
        }

        SpinResult result = DrawResult(order.Lines);
        long winAmount = order.IsTrial ? GetTrialWin(order.Bet, result) : PayOut(player, order, result);
        freeSpins.OnSpun(order, result.FreeSpins);
        if (result.BonusSize > 0)
        {
            AwardBonus(session, order.Bet, result.BonusSize, order.IsTrial);
        }

        session.Reply(command + ".START", reply => reply
            .WriteList(result.Cells, static (row, symbol) => row.WriteByte(symbol + 1))
            .WriteList(result.WinningLines, static (row, line) => row
                .WriteByte(line.Line).WriteByte(line.Symbol + 1).WriteByte(line.EqualSymbolCount))
            .WriteInt((int)Math.Min(winAmount, int.MaxValue)).WriteByte(result.FreeSpins).WriteByte(result.BonusSize)
            .WriteBool(result.IsBigWin).WriteBool(result.IsJackpot).WriteInt(freeSpins.Left).WriteBool(order.IsTrial));
    }

    private SpinOrder ReadOrder(IncomingMessage request)
    {
        int bet = request.ReadInt();
        int[] lines = [.. request.ReadList(static line => line.ReadByte()).Distinct()];
        bool isTrial = request.ReadBool();
        return bets.Contains(bet) && lines.Length > 0 && lines.All(IsValidLine)
            ? new(bet, lines, isTrial, IsFree: false)
            : throw new RefusedException("Mức cược không hợp lệ.");
    }

    // Free spins in trial mode end when the player changes the bet or the lines.
    private FreeSpins GetTrialFreeSpins(Account player, SpinOrder order)
    {
        if (trialFreeSpins.TryGetValue(player, out FreeSpins? freeSpins)
            && freeSpins.Bet == order.Bet
            && freeSpins.Lines.SequenceEqual(order.Lines))
        {
            return freeSpins;
        }

        freeSpins = new();
        trialFreeSpins[player] = freeSpins;
        return freeSpins;
    }

    private SpinResult DrawResult(int[] lines)
    {
        int[] cells = rules.Draw(Random);
        WinningLine[] winningLines = rules.FindWinningLines(cells, lines);
        bool isJackpot = rules.HasJackpot(winningLines);
        int multiplier = rules.GetTotalPrize(SlotPrizeType.Gold, winningLines);
        return new(cells, winningLines)
        {
            Multiplier = multiplier,
            IsBigWin = !isJackpot && multiplier >= BigWinMultiplier * lines.Length,
            IsJackpot = isJackpot,
            FreeSpins = Math.Min(MaxAwardPerSpin, rules.GetTotalPrize(SlotPrizeType.FreeSpins, winningLines)),
            BonusSize = Math.Min(MaxAwardPerSpin, rules.GetTotalPrize(SlotPrizeType.Bonus, winningLines)),
        };
    }

    private long GetTrialWin(int bet, SpinResult result) => (long)result.Multiplier * bet + (result.IsJackpot ? GetJackpot(bet) : 0);

    /// <summary>Pays the winnings of a spin and adds it to the player's history.</summary>
    /// <returns>The winnings including the jackpot.</returns>
    private long PayOut(Account player, SpinOrder order, SpinResult result)
    {
        long winAmount = PayPrize(player, order.Bet, (long)result.Multiplier * order.Bet, result.IsBigWin, result.IsJackpot);
        AddToHistory(player, GetHistoryStake(order.Bet, order.Price), winAmount - order.Price);
        return winAmount;
    }
}
