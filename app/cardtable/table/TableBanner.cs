using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The ribbon that announces a special hand. It appears in the centre of the table, then moves down and shrinks, so that the cards
/// are visible. If the hand ends the match, the ribbon is larger and stays in the centre.
/// </summary>
public sealed class TableBanner : Component
{
    private const double DisplaySeconds = 3, AnnounceSeconds = 0.8;
    private const float LoweredOffsetY = -190, LoweredScale = 0.68f, MatchEndScale = 1.5f;
    private Routine? moveRoutine, hideRoutine;
    private Vector2 basePosition;
    private Node rays = null!;
    private Label title = null!;
    private TextTag detailTag = null!;

    public static Node MakeNode()
    {
        TableBanner banner = new();
        return new Node("banner", OnCanvas(603, 420 - 51, 500, 500 * 140 / 600f), banner,
            new Node("rays", AroundPointInParent(250, 56, 250), LightRays.CreateGolden()).AssignTo(out banner.rays),
            new Node("ribbon", FillParent, new Picture("effects/ribbon")),
            Ui.Text("title", TextPosition.Centre(250, 0.44f * 116.7f + 17, 300).InParent, "", TextStyles.WindowTitle.WithSize(47))
                .AssignTo(out banner.title),
            new Node("detail", InParent(200, 112, 100, 48),
                new TextTag { TextSize = 26 },
                new Node("title", FillParent, new Label("", TextStyles.Name)))
                .Hidden().AssignTo(out banner.detailTag))
            .Hidden();
    }

    protected override void OnCreated() => basePosition = Node.Position;

    /// <summary>Announces a hand. This replaces an earlier announcement, but does not extend the time it is visible.</summary>
    public void Announce(string text, bool endsMatch = false)
    {
        moveRoutine?.Stop();
        title.Text = text;
        detailTag.Node.Active = false;
        Node.Active = true;
        moveRoutine = UntilDisabled.Run(Move(endsMatch));
        if (hideRoutine is not { Done: false })
        {
            hideRoutine = UntilDisabled.After(DisplaySeconds, Hide);
        }
    }

    /// <summary>Shows a second text below the ribbon, with details of the hand. Does nothing if the ribbon is not visible.</summary>
    public void ShowDetail(string detail)
    {
        if (Node.Active && detail.Length > 0)
        {
            detailTag.Show(detail, TagColour.Gold);
        }
    }

    public void Hide()
    {
        hideRoutine?.Stop();
        Node.FadeFromTable();
    }

    private IEnumerator<Wait> Move(bool endsMatch)
    {
        Node.StopTweens();
        Node.Position = basePosition;
        Node.Scale = new(0.3f);
        Node.Alpha = 1;
        Node.ScaleTo(endsMatch ? MatchEndScale : 1, 0.35).With(Ease.BackOut);
        rays.Alpha = 0.9f;
        rays.RotateBy(60, AnnounceSeconds + 0.25).With(Ease.Linear);
        rays.FadeTo(0, 0.35).With(Ease.QuadIn, delay: AnnounceSeconds - 0.1);
        if (endsMatch)
        {
            yield break;
        }

        yield return AnnounceSeconds;
        Node.MoveTo(basePosition + new Vector2(0, LoweredOffsetY), 0.25).With(Ease.CubicOut);
        Node.ScaleTo(LoweredScale, 0.25).With(Ease.CubicOut);
    }
}
