namespace Korval.Common;

/// <summary>Defines which sounds replace others or make them quieter, and which sounds vary in pitch.</summary>
internal static class SoundRules
{
    public static SoundRule GetRule(string name) => name switch
    {
        "card_start" or "card_drop" or "bet" or "raise" => new(SoundKind.Overlapping, PitchVariation: 0.06f),
        "CountDown" or "taxiu_shake" or "mnp_spin_auto" => new(SoundKind.Single),
        "win_line_1" or "win_line_2" or "win_line_3" or "win_line_4" or "win_line_5" => new(SoundKind.WinningLine, 1),
        "congratulations" => new(SoundKind.Result), // usually for a win of another player
        "win_1" => new(SoundKind.Result, 2),
        "win_2" => new(SoundKind.Result, 3),
        "lost" => new(SoundKind.Result, 3, 0.5f),
        "win_3" => new(SoundKind.Result, 4, 0.5f),
        "win" => new(SoundKind.Result, 5, 0.5f),
        "phom_win" => new(SoundKind.Result, 6, 0.5f),
        "big_win_1" => new(SoundKind.Result, 8, 0.75f),
        "big_win_2" => new(SoundKind.Result, 9, 0.75f),
        "big_win_3" => new(SoundKind.Result, 10, 0.75f),
        _ => default,
    };
}
