using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

/// <summary>The cards of a winner open like a fan, with his face at its pivot and what he called below it.</summary>
internal sealed class WinningHandFan : Component
{
    /// <summary>From then on there is time for the money.</summary>
    public const double SecondsToScore = 1.62;

    private const double GatherSeconds = 0.5, OpenTime = 0.56, OpenSeconds = 0.4, PopTime = 1.06, PopSeconds = 0.35;
    private const float PivotX = 853, PivotY = 728, Radius = 462, SecondCardInset = 78, CardWidth = 70, MaxAngleStep = 13.2f, MaxFanAngle = 119, TitleFontSize = 46;
    private const int MaxLineLength = 20;

    private Node ribs = null!, fanCards = null!, winner = null!, ribbon = null!;
    private Picture portrait = null!;
    private Label title = null!;
    private TextTag scoreTag = null!;
    private Routine? openRoutine;

    public static Node Make()
    {
        WinningHandFan won = new();
        return new Node("fan", FillParent, won,
            new Node("ribs", FillParent).AssignTo(out won.ribs),
            new Node("fan cards", FillParent).AssignTo(out won.fanCards),
            new Node("winner", AroundPointOnCanvas(PivotX, PivotY, 125), new Picture("effects/glow-disc"), Ui.Avatar("portrait", AroundPointInParent(125, 125, 68), frame: "avatars/frame-own").AssignTo(out won.portrait)).Hidden().AssignTo(out won.winner),
            new Node("call", On(PivotX - 320, 764, 640, 640 * 140 / 600f), new Picture("effects/ribbon"),
                Ui.Text("title", TextPosition.Centre(320, 66 + 0.36f * TitleFontSize, 374).InParent, "", TextStyles.WindowTitle.WithSize(TitleFontSize)).AssignTo(out won.title)).Hidden().AssignTo(out won.ribbon),
            new Node("sum", On(PivotX - 100, 887, 200, 46), new TextTag { TextSize = 24 }, new Node("title", FillParent, new Label("", TextStyles.Name))).Hidden().AssignTo(out won.scoreTag)).Hidden();
    }

    /// <param name="cards">Pair after pair, and where each lay.</param>
    /// <param name="avatar">The picture of the winner.</param>
    /// <param name="call">What he has won with.</param>
    /// <param name="scoreText">How it is counted.</param>
    public void Open(IReadOnlyList<(int Code, CardPosition StartPosition)> cards, string avatar, string call, string scoreText)
    {
        fanCards.DestroyChildren();
        ribs.DestroyChildren();
        winner.Active = ribbon.Active = scoreTag.Node.Active = false;
        Node.ShowImmediately();
        portrait.Name = avatar;
        (string lines, float size) = call.Length > MaxLineLength ? (SplitTitle(call), 26) : (call, TitleFontSize);
        (title.Text, title.FontSize) = (lines, size);
        openRoutine?.Stop();
        openRoutine = UntilDisabled.Run(Unfold(cards, scoreText));
    }

    // After the name that ends nearest to the middle; a single one between its words.
    private static string SplitTitle(string call)
    {
        char end = call.Contains(',') ? ',' : ' ';
        int at = Enumerable.Range(1, call.Length).Where(i => call[i - 1] == end).DefaultIfEmpty(call.Length).MinBy(i => Math.Abs(i - call.Length / 2));
        return $"{call[..at].TrimEnd()}\n{call[at..].TrimStart()}".TrimEnd();
    }

    private IEnumerator<Wait> Unfold(IReadOnlyList<(int Code, CardPosition StartPosition)> cards, string scoreText)
    {
        int pairs = (cards.Count + 1) / 2;
        float step = Math.Min(MaxAngleStep, MaxFanAngle / Math.Max(1, pairs - 1)), first = -(pairs - 1) * step / 2;
        Node[] open = [.. cards.Select(card => CardView.Make(card.Code, card.StartPosition, ChanGame.LongCards))];
        fanCards.Add(open);
        for (int i = 0; i < open.Length; i++)
        {
            open[i].FlyTo(PositionAt(first, isSecond: i % 2 == 1), GatherSeconds);
        }

        yield return OpenTime;

        Node[] sticks = [.. Enumerable.Range(0, pairs).Select(_ => Rib(first))];
        ribs.Add(sticks);
        for (int i = 0; i < open.Length; i++)
        {
            (Node card, bool isSecond) = (open[i], i % 2 == 1);
            card.Animate("position", first, first + i / 2 * step, OpenSeconds, angle => card.SetCardPosition(PositionAt(angle, isSecond))).With(Ease.BackOut);
        }

        for (int pair = 0; pair < pairs; pair++)
        {
            Node rib = sticks[pair];
            rib.Animate("rotation", first, first + pair * step, OpenSeconds, angle => rib.Rotation = -angle).With(Ease.BackOut);
        }

        yield return PopTime - OpenTime;

        foreach (Node part in (Node[])[winner, ribbon])
        {
            part.Active = true;
            part.Scale = new(0.3f);
            part.ScaleTo(1, PopSeconds).With(Ease.BackOut);
        }

        yield return SecondsToScore - PopTime;
        if (scoreText.Length > 0)
        {
            scoreTag.Show(scoreText, TagColour.Gold);
        }
    }

    // On the rim of the fan, so many degrees to the right of its middle.
    private static CardPosition PositionAt(float angle, bool isSecond)
    {
        float middle = Radius - CardWidth * ChanGame.LongCards.CardHeight / ChanGame.LongCards.CardWidth / 2 - (isSecond ? SecondCardInset : 0);
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        return new(new Vector2(PivotX, Host.CanvasHeight - PivotY) + middle * new Vector2(sin, cos), CardWidth / ChanGame.LongCards.CardWidth, -angle);
    }

    private static Node Rib(float angle) => new Node("rib") { Pivot = new(0.5f, 0), Box = On(PivotX - 20, PivotY - 218, 40, 218), Rotation = -angle }.With(new Picture("table/fan-stick"));

    public void Close()
    {
        openRoutine?.Stop();
        Node.FadeFromTable();
    }
}
