using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The large clock in the centre of the window. It shows the phase and its remaining time, until the plate takes its place.</summary>
internal sealed class RoundClock : Component
{
    private static readonly SKColor[] colorTextTime = [SKColors.White, Palette.Gold2, Palette.Red1];
    private ProgressRing ring = null!;
    private Label secondsLabel = null!, phaseLabel = null!;

    public Label SecondsLabel => secondsLabel;

    public static Node MakeNode()
    {
        RoundClock clock = new();
        return Ui.Group("clock", AroundPointInParent(550, 238, 160), clock,
            new Node("ring", FillParent, new ProgressRing { RingWidth = 16, ArcWidth = 14 }.AssignTo(out clock.ring)),
            Ui.Text("seconds", TextPosition.Centre(160, 190).InParent, "",
                new TextStyle(118, FontWeight.ExtraBold, SKColors.White).WithOutline(8, "#1E0818")).AssignTo(out clock.secondsLabel),
            Ui.Text("phase", TextPosition.Centre(160, 238, 230).InParent, "",
                new TextStyle(25, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#1E0818"))
                .AssignTo(out clock.phaseLabel));
    }

    public void Show(TaiXiuRound round)
    {
        Node.Active = true;
        Node.FadeTo(1, 0);
        UpdateRing(round);
        phaseLabel.Text = round.Phase switch
        {
            RoundPhase.Preparation => "CHUẨN BỊ",
            RoundPhase.Bet => "ĐẶT CỬA",
            _ => "VUI LÒNG CHỜ",
        };
        ShowSeconds(round);
    }

    /// <summary>Adapts the ring to the end of the phase. Less time is left than before if the computer was suspended.</summary>
    public void UpdateRing(TaiXiuRound round) => ring.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);

    public void Hide() => Node.FadeOut(0.12);

    /// <summary>Shows the remaining seconds. During betting, the texts become yellow and then red.</summary>
    public void ShowSeconds(TaiXiuRound round)
    {
        int seconds = round.RemainingSeconds;
        secondsLabel.Text = round.IsStateKnown ? $"{seconds}" : "";
        int colourIndex = seconds switch
        {
            _ when round.Phase != RoundPhase.Bet => 0,
            > 20 => 0,
            > 10 => 1,
            _ => 2,
        };
        secondsLabel.Colour = phaseLabel.Colour = colorTextTime[colourIndex];
    }
}
