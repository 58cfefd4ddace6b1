namespace Korval.Common.Slots;

/// <summary>What the player has staked in a small slot game.</summary>
public abstract class BetData;

/// <summary>A bet on each of the chosen lines, which count from 0.</summary>
public sealed class LineBetData(int betLevel, int lineCount, List<int>? lines = null) : BetData
{
    public int betLevel = betLevel;
    public int lineCount = lineCount;
    public List<int>? lines = lines;
}

public sealed class LevelBetData(int betLevel) : BetData
{
    public int betLevel = betLevel;
}

/// <summary>The player's present choices in a game; its panels all change the same one.</summary>
public abstract class MiniGameInfo
{
    public BetData? betData;
}

public sealed class BxbGameInfo : MiniGameInfo;

public sealed class OneLineSlotInfo : MiniGameInfo
{
    /// <summary>The bets that the server offers.</summary>
    public int[] betValues = new int[3];
}

public sealed class BirdGameInfo(int betLevel, bool isPlaying = false, bool isAutoPlay = false, bool isTurbo = false, int freeTurnsLeft = 0) : MiniGameInfo
{
    public int miniGameMultiplier;
    public bool isTrialTurn;
    public int freeTurnsLeft = freeTurnsLeft;

    /// <summary>Free turns are played with the lines and the bet with which they were won.</summary>
    public int[] freeTurnLines = [];
    public int freeTurnBetLevel;
    public int betLevel = betLevel;
    public int[] lines = [.. Enumerable.Range(0, 20)];
    public bool isPlaying = isPlaying;
    public bool isAutoPlay = isAutoPlay;
    public bool isTurbo = isTurbo;

    public int totalBet => betLevel * lines.Length;
}

/// <summary>A line that won: its row in the table of lines, the symbol (from 1) and the prize.</summary>
public readonly record struct BirdPrizeLine(int LineIndex, int SymbolId, int Prize);

public sealed class FishGameInfo
{
    public int betLevel = 100;
    public int[] lines = [.. Enumerable.Range(0, 20)];

    /// <summary>The bets that the server offers; none until it has said so.</summary>
    public int[] betValues = [];
    public bool isRealPlay;
    public int lineCount = 20;

    public void ChooseBet(int index)
    {
        if (index >= 0 && index < betValues.Length)
        {
            (betLevel, isRealPlay) = (betValues[index], true);
        }
    }

    /// <summary>Plays for nothing with the highest bet; before the bets are known, with the present one.</summary>
    public void ChooseTrial() => (betLevel, isRealPlay) = (betValues.Length > 0 ? betValues[^1] : betLevel, false);
}
