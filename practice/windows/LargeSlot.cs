using Korval.Net;

namespace Korval.Practice;

/// <summary>A slot with its own screen. It has free spins, a bonus game and one jackpot for each bet.</summary>
public abstract class LargeSlot : WindowGame
{
    private const int JackpotContributionDivisor = 50;

    private sealed class AllFreeSpins
    {
        /// <summary>The free spins by game code. If each bet has its own free spins, the key also contains the bet.</summary>
        public Dictionary<string, FreeSpins> Games { get; init; } = [];
    }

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
        SlotPrizeType.FreeSpins => $"{symbol[count]} lượt quay",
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

        LargeSpin result = new(rules, order.Lines, Random);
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
        return bets.Contains(bet) && lines.Length > 0 && lines.All(SlotRules.IsValidLine)
            ? new(bet, lines, isTrial)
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

    private long GetTrialWin(int bet, LargeSpin result) => (long)result.Multiplier * bet + (result.IsJackpot ? GetJackpot(bet) : 0);

    /// <summary>Pays the winnings of a spin and adds it to the player's history.</summary>
    /// <returns>The winnings including the jackpot.</returns>
    private long PayOut(Account player, SpinOrder order, LargeSpin result)
    {
        long winAmount = PayPrize(player, order.Bet, (long)result.Multiplier * order.Bet, result.IsBigWin, result.IsJackpot);
        AddToHistory(player, GetHistoryStake(order.Bet, order.Price), winAmount - order.Price);
        return winAmount;
    }
}
