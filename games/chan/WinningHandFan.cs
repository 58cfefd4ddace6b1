using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

/// <summary>
/// Shows the winner's cards as an opening fan, with the winner's avatar at its lower end and the title of the hand below.
/// </summary>
internal sealed class WinningHandFan : Component
{
    /// <summary>Seconds until the score is shown. Changes of the players' Gold should be shown after that.</summary>
    public const double SecondsUntilScoreIsShown = 1.62;

    // The cards gather in one place, the fan opens, and the avatar and the title pop in. The times count from the start of the animation.
    private const double GatherSeconds = 0.5, OpenStartTime = 0.56, OpenSeconds = 0.4, PopInStartTime = 1.06, PopInSeconds = 0.35;
    private const float PivotX = 853, PivotY = 728, Radius = 462, MaxAngleBetweenPairs = 13.2f, MaxFanAngle = 119;
    private const float CardWidth = 70, SecondCardOfPairInset = 78, TitleFontSize = 46;
    private const int MaxTitleLineLength = 20;

    private Node ribs = null!, fanCards = null!, winnerAvatar = null!, titleRibbon = null!;
    private Picture avatarPicture = null!;
    private Label title = null!;
    private TextTag scoreTag = null!;
    private Routine? openRoutine;

    public static Node MakeNode()
    {
        WinningHandFan fan = new();
        TextStyle titleStyle = TextStyles.WindowTitle.WithSize(TitleFontSize);
        return new Node("fan", FillParent, fan,
            new Node("ribs", FillParent).AssignTo(out fan.ribs),
            new Node("fan cards", FillParent).AssignTo(out fan.fanCards),
            new Node("winner", AroundPointOnCanvas(PivotX, PivotY, 125),
                new Picture("effects/glow-disc"),
                Ui.Avatar("portrait", AroundPointInParent(125, 125, 68), frame: "avatars/frame-own").AssignTo(out fan.avatarPicture))
                .Hidden()
                .AssignTo(out fan.winnerAvatar),
            new Node("call", OnCanvas(PivotX - 320, 764, 640, 640 * 140 / 600f),
                new Picture("effects/ribbon"),
                Ui.Text("title", TextPosition.Centre(320, 66 + 0.36f * TitleFontSize, 374).InParent, "", titleStyle)
                    .AssignTo(out fan.title))
                .Hidden()
                .AssignTo(out fan.titleRibbon),
            new Node("sum", OnCanvas(PivotX - 100, 887, 200, 46),
                new TextTag { TextSize = 24 },
                new Node("title", FillParent, new Label("", TextStyles.Name)))
                .Hidden()
                .AssignTo(out fan.scoreTag))
            .Hidden();
    }

    /// <param name="cards">The cards, pair after pair, each with the position from which it flies into the fan.</param>
    /// <param name="avatar">Name of the winner's avatar.</param>
    /// <param name="handTitle">Title of the winning hand.</param>
    /// <param name="scoreText">How the score is calculated, such as "3 + 1 = 4 điểm".</param>
    public void Open(IReadOnlyList<(int Code, CardPosition StartPosition)> cards, string avatar, string handTitle, string scoreText)
    {
        fanCards.DestroyChildren();
        ribs.DestroyChildren();
        winnerAvatar.Active = titleRibbon.Active = scoreTag.Node.Active = false;
        Node.ShowImmediately();
        avatarPicture.Name = avatar;
        bool needsTwoLines = handTitle.Length > MaxTitleLineLength;
        title.Text = needsTwoLines ? WrapTitle(handTitle) : handTitle;
        title.FontSize = needsTwoLines ? 26 : TitleFontSize;
        openRoutine?.Stop();
        openRoutine = UntilDisabled.Run(Unfold(cards, scoreText));
    }

    // Breaks a long title into two lines at the comma nearest to its centre. A title without a comma is broken at a space.
    private static string WrapTitle(string handTitle)
    {
        char separator = handTitle.Contains(',') ? ',' : ' ';
        int breakIndex = Enumerable.Range(1, handTitle.Length)
            .Where(i => handTitle[i - 1] == separator)
            .DefaultIfEmpty(handTitle.Length)
            .MinBy(i => Math.Abs(i - handTitle.Length / 2));
        return $"{handTitle[..breakIndex].TrimEnd()}\n{handTitle[breakIndex..].TrimStart()}".TrimEnd();
    }

    private IEnumerator<Wait> Unfold(IReadOnlyList<(int Code, CardPosition StartPosition)> cards, string scoreText)
    {
        int pairCount = (cards.Count + 1) / 2;
        float angleStep = Math.Min(MaxAngleBetweenPairs, MaxFanAngle / Math.Max(1, pairCount - 1));
        float firstAngle = -(pairCount - 1) * angleStep / 2;
        Node[] cardNodes = [.. cards.Select(card => CardView.MakeNode(card.Code, card.StartPosition, ChanGame.Deck))];
        fanCards.Add(cardNodes);
        for (int i = 0; i < cardNodes.Length; i++)
        {
            cardNodes[i].FlyTo(GetPositionAtAngle(firstAngle, isSecondOfPair: i % 2 == 1), GatherSeconds);
        }

        yield return OpenStartTime;

        Node[] ribNodes = [.. Enumerable.Range(0, pairCount).Select(_ => MakeRib(firstAngle))];
        ribs.Add(ribNodes);
        for (int i = 0; i < cardNodes.Length; i++)
        {
            Node card = cardNodes[i];
            bool isSecondOfPair = i % 2 == 1;
            card.Animate("position", firstAngle, firstAngle + i / 2 * angleStep, OpenSeconds,
                angle => card.SetCardPosition(GetPositionAtAngle(angle, isSecondOfPair)))
                .With(Ease.BackOut);
        }

        for (int pair = 0; pair < pairCount; pair++)
        {
            Node rib = ribNodes[pair];
            rib.Animate("rotation", firstAngle, firstAngle + pair * angleStep, OpenSeconds, angle => rib.Rotation = -angle)
                .With(Ease.BackOut);
        }

        yield return PopInStartTime - OpenStartTime;

        foreach (Node part in (Node[])[winnerAvatar, titleRibbon])
        {
            part.Active = true;
            part.Scale = new(0.3f);
            part.ScaleTo(1, PopInSeconds).With(Ease.BackOut);
        }

        yield return SecondsUntilScoreIsShown - PopInStartTime;
        if (scoreText.Length > 0)
        {
            scoreTag.Show(scoreText, TagColour.Gold);
        }
    }

    // Returns the position of a card in the open fan. The angle is in degrees, clockwise from the vertical. The second card of a pair lies
    // closer to the centre of the fan.
    private static CardPosition GetPositionAtAngle(float angle, bool isSecondOfPair)
    {
        float cardHeight = CardWidth * ChanGame.Deck.CardHeight / ChanGame.Deck.CardWidth;
        float centreDistance = Radius - cardHeight / 2 - (isSecondOfPair ? SecondCardOfPairInset : 0);
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        Vector2 pivot = new(PivotX, Host.CanvasHeight - PivotY);
        return new(pivot + centreDistance * new Vector2(sin, cos), CardWidth / ChanGame.Deck.CardWidth, -angle);
    }

    private static Node MakeRib(float angle) =>
        new Node("rib") { Pivot = new(0.5f, 0), Box = OnCanvas(PivotX - 20, PivotY - 218, 40, 218), Rotation = -angle }
            .With(new Picture("table/fan-stick"));

    public void Close()
    {
        openRoutine?.Stop();
        Node.FadeFromTable();
    }
}
