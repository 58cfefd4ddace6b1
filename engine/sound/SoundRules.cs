namespace Korval.Engine;

/// <summary>How the game's sounds give way to each other.</summary>
internal static class SoundRules
{
    internal enum Kind { Free, Single, Result, Line, Jackpot }

    /// <summary>A greater result fades out a smaller one; the number is its greatness.</summary>
    public static (Kind Kind, int Rank) Of(string name) => name switch
    {
        "CountDown" or "taxiu_shake" or "mnp_spin_auto" => (Kind.Single, 0),
        "win_line_1" or "win_line_2" or "win_line_3" or "win_line_4" or "win_line_5" => (Kind.Line, 1),
        "win_1" => (Kind.Result, 2),
        "win_2" => (Kind.Result, 3),
        "lost" => (Kind.Result, 3),
        "win_3" => (Kind.Result, 4),
        "win" => (Kind.Result, 5),
        "phom_win" => (Kind.Result, 6),
        "congratulations" => (Kind.Jackpot, 7),
        "big_win_1" => (Kind.Jackpot, 8),
        "big_win_2" => (Kind.Jackpot, 9),
        "big_win_3" => (Kind.Jackpot, 10),
        _ => (Kind.Free, 0),
    };

    /// <summary>How far the music steps back while it sounds, as a linear gain.</summary>
    public static float Duck(string name) => name switch
    {
        "win" or "lost" or "phom_win" or "win_3" or "congratulations" => 0.5f,
        "big_win_1" or "big_win_2" or "big_win_3" => 0.25f,
        _ => 1,
    };
}
