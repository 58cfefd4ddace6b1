using Korval.Net;

namespace Korval.Practice;

/// <summary>A slot with its own screen. It has free spins, a bonus game and one jackpot for each bet.</summary>
public abstract class LargeSlot : WindowGame
{
    // MaxAwardPerSpin limits how many free spins, and how large a bonus game, a single spin can win.
    private const int JackpotContributionDivisor = 50, BigWinMultiplier = 10, MaxAwardPerSpin = 99;

    /// <summary>A player's free spins. They use the bet and the lines of the spin that won them.</summary>
    public sealed class FreeSpins
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public int[] Lines { get; set => field = [.. value.Where(IsValidLine)]; } = [];
    }

    private sealed class AllFreeSpins
    {
        /// <summary>The free spins by game code. If each bet has its own free spins, the key also contains the bet.</summary>
        public Dictionary<string, FreeSpins> Games { get; init; } = [];
    }

    private static bool IsValidLine(int line) => line >= 0 && line < SlotRules.RowsByLine.Length;

    private readonly string code, command;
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
        code = game.Code;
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

    protected FreeSpins GetFreeSpins(Account player, int bet)
    {
        Dictionary<string, FreeSpins> freeSpinsByKey = Server.Accounts.GetData<AllFreeSpins>(player).Games;
        string key = HasFreeSpinsPerBet ? $"{code} {bet}" : code;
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

    private void Spin(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int[] lines = [.. request.ReadList(static line => line.ReadByte()).Distinct()];
        bool isTrial = request.ReadBool();
        if (!bets.Contains(bet) || lines.Length == 0 || !lines.All(IsValidLine))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        FreeSpins freeSpins = isTrial ? GetTrialFreeSpins(session.Player, bet, lines) : GetFreeSpins(session.Player, bet);
        bool isFreeSpin = freeSpins.Left > 0;
        if (isFreeSpin)
        {
            bet = freeSpins.Bet > 0 ? freeSpins.Bet : bet; // free spins from older files contain no bet
            lines = freeSpins.Lines;
        }

        int stake = isTrial || isFreeSpin ? 0 : bet * lines.Length;
        if (stake > 0)
        {
            Take(session.Player, stake);
            ContributeToJackpot(bet, stake / JackpotContributionDivisor);
        }

        int[] cells = rules.Draw(Random);
        WinningLine[] winningLines = rules.FindWinningLines(cells, lines);
        bool isJackpot = rules.HasJackpot(winningLines);
        int multiplier = rules.GetTotalPrize(SlotPrizeType.Gold, winningLines);
        int awardedFreeSpins = Math.Min(MaxAwardPerSpin, rules.GetTotalPrize(SlotPrizeType.FreeSpins, winningLines));
        int bonusSize = Math.Min(MaxAwardPerSpin, rules.GetTotalPrize(SlotPrizeType.Bonus, winningLines));
        long winAmount = (long)multiplier * bet;
        bool isBigWin = !isJackpot && multiplier >= BigWinMultiplier * lines.Length;
        if (isTrial)
        {
            winAmount += isJackpot ? GetJackpot(bet) : 0;
        }
        else
        {
            winAmount = PayOut(session.Player, bet, winAmount, isJackpot, isBigWin);
            AddToHistory(session.Player, GetHistoryStake(bet, stake), winAmount - stake);
        }

        freeSpins.Left += awardedFreeSpins - (isFreeSpin ? 1 : 0);
        freeSpins.Bet = bet;
        freeSpins.Lines = lines;

        if (bonusSize > 0)
        {
            AwardBonus(session, bet, bonusSize, isTrial);
        }

        session.Reply(command + ".START", reply => reply
            .WriteList(cells, static (row, symbol) => row.WriteByte(symbol + 1))
            .WriteList(winningLines, static (row, line) => row
                .WriteByte(line.Line).WriteByte(line.Symbol + 1).WriteByte(line.EqualSymbolCount))
            .WriteInt((int)Math.Min(winAmount, int.MaxValue)).WriteByte(awardedFreeSpins).WriteByte(bonusSize)
            .WriteBool(isBigWin).WriteBool(isJackpot).WriteInt(freeSpins.Left).WriteBool(isTrial));
    }

    // Free spins in trial mode end when the player changes the bet or the lines.
    private FreeSpins GetTrialFreeSpins(Account player, int bet, int[] lines)
    {
        if (trialFreeSpins.TryGetValue(player, out FreeSpins? freeSpins)
            && freeSpins.Bet == bet
            && freeSpins.Lines.SequenceEqual(lines))
        {
            return freeSpins;
        }

        freeSpins = new();
        trialFreeSpins[player] = freeSpins;
        return freeSpins;
    }

    private long PayOut(Account player, int bet, long winAmount, bool isJackpot, bool isBigWin)
    {
        if (winAmount > 0)
        {
            Pay(player, winAmount);
        }

        if (isBigWin)
        {
            AddBigWin(player, bet, winAmount);
        }

        return winAmount + (isJackpot ? PayJackpot(bet, player) : 0);
    }
}
