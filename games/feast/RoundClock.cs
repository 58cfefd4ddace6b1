/*
 * Builds a large clock with a ring and phase caption and a small one with seconds alone, and fills
 * both from a FeastRound. ShowPhase chooses the active clock, starts the ring if the large one is
 * in use, and ends by calling ShowSeconds. ShowSeconds can also be called alone to refresh the
 * numbers; it leaves the ring and the caption as they are.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The remaining time of the phase: on a large clock or, while the bowl takes its place, on a small one next to the bowl.</summary>
internal sealed class RoundClock
{
    private readonly ProgressRing ring;
    private readonly Label phaseLabel, smallSecondsLabel;

    public RoundClock()
    {
        LargeClock = Ui.Group("clock", AroundPointInParent(986, 226, 152.5f),
            new Node("ring", FillParent, new ProgressRing { HasTrack = false, RingWidth = 13, ArcWidth = 13 }.AssignTo(out ring)),
            Ui.Text("caption", TextPosition.Centre(152.5f, 113).InParent, "", new(20, FontWeight.Bold, SKColor.Parse("#BFF5DE")))
                .AssignTo(out phaseLabel),
            Ui.Text("seconds", TextPosition.Centre(152.5f, 176, 240).InParent, "",
                new TextStyle(62, FontWeight.ExtraBold, SKColors.White).WithOutline(8, "#1E0818")).AssignTo(out Label secondsLabel));
        SecondsLabel = secondsLabel;
        SmallClock = Ui.Surface("wait", AroundPointInParent(846, 98, 31),
            new Surface(Palette.ClockBackground, 31) { Line = Palette.GoldLeafFrame, LineWidth = 3.5f },
            Ui.Text("seconds", TextPosition.Centre(31, 43).InParent, "",
                new TextStyle(32, FontWeight.ExtraBold, SKColors.White).WithOutline(5, Palette.Jade4))
                .AssignTo(out smallSecondsLabel))
            .Hidden();
    }

    public Node LargeClock { get; }
    public Node SmallClock { get; }
    public Label SecondsLabel { get; }

    /// <param name="isSmall">Whether the bowl takes the place of the large clock.</param>
    public void ShowPhase(FeastRound round, bool isSmall)
    {
        LargeClock.Active = !isSmall;
        SmallClock.Active = isSmall;
        if (!isSmall)
        {
            ring.Node.Active = round.IsStateKnown;
            // The time left and the full length are passed separately, so a phase joined with 5 of
            // 20 seconds left does not start as a full ring.
            ring.Start(round.PhaseEndTime - LargeClock.Host.Now, round.InitialCountdownSeconds);
            phaseLabel.Text = round.Phase switch
            {
                RoundPhase.Bet => "Đặt cược",
                RoundPhase.Preparation => "Chuẩn bị",
                _ => "Vui lòng chờ",
            };
        }

        ShowSeconds(round);
    }

    public void ShowSeconds(FeastRound round)
    {
        int seconds = round.RemainingSeconds;
        // The minutes are fixed text, and the label stays empty until the state of the round is
        // known.
        SecondsLabel.Text = round.IsStateKnown ? $"00:{AppUtil.FormatGrouped(seconds, plainBelowTen: false)}" : "";
        smallSecondsLabel.Text = $"{seconds}";
        // Transparency hides the small clock at zero without touching Active, which ShowPhase
        // controls, so the next value above zero shows it again.
        SmallClock.Transparency = seconds == 0 ? 1 : 0;
    }
}
