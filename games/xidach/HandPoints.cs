using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// Shows the name and the points of a hand. With each new card, the points count up to the new number, but at most to 21.
/// </summary>
internal sealed class HandPoints : Component
{
    private const int MaxPoints = 21;
    private const double CountUpSeconds = 0.2;
    private TextTag tag = null!;
    private Label title = null!;
    private float minWidth;
    private string pointsText = "";

    public static Node MakeNode(string name, float x, float y, float width, float height, float textSize)
    {
        HandPoints points = new();
        return new Node(name, Box.OnCanvas(x - width / 2, y - height / 2, width, height), points,
            new TextTag { TextSize = textSize }.AssignTo(out points.tag),
            new Node("title", Box.FillParent, new Label("", TextStyles.Name).AssignTo(out points.title)))
            .Hidden();
    }

    /// <summary>The server's name for the kind of hand; empty while the hand is hidden.</summary>
    public string Kind { get; private set; } = "";

    /// <summary>The name of the kind of hand that players see; empty while the hand is hidden.</summary>
    public string KindName => NameOf(Kind);

    /// <summary>
    /// The points of the hand. If an ace allows two totals, as in "5/15", this is the higher total that does not exceed 21.
    /// </summary>
    public int Total { get; private set; }
    public bool IsBust => Kind == "point-2";
    public bool IsSpecial => Kind is "point10" or "point20";

    /// <summary>Whether the hand has too few points for the player to stop drawing.</summary>
    public bool IsTooLowToStop => Kind == "point-3";

    /// <summary>Whether no further card can improve the hand.</summary>
    public bool IsFinal => IsBust || IsSpecial || Kind == "point5" || Total == MaxPoints;

    public string Text => tag.Text;

    protected override void OnCreated() => minWidth = Node.Width;

    public void Show(string kind, string points)
    {
        string previousPoints = pointsText;
        bool canCountUp = Node.Active && !IsSpecial;
        Kind = kind;
        pointsText = points;
        Total = ParseTotal(points);
        if (KindName.Length == 0)
        {
            Clear();
        }
        else if (canCountUp
            && int.TryParse(previousPoints, out int previousTotal)
            && int.TryParse(points, out int newTotal)
            && previousTotal != newTotal)
        {
            string previousText = tag.Text;
            Node.Animate("count", previousTotal, Math.Min(newTotal, MaxPoints), CountUpSeconds,
                total => title.Text = previousText.Replace(previousPoints, $"{total:0}"))
                .With(Ease.Linear)
                .Then(() => SetText(isNew: false));
        }
        else
        {
            SetText(isNew: !canCountUp);
        }
    }

    private void SetText(bool isNew)
    {
        tag.Show(IsSpecial ? KindName : $"{KindName} - {pointsText} điểm", ColourOf(Kind));
        Node.Width = Math.Max(minWidth, Node.Width);
        if (!isNew)
        {
            Node.Scale = new(Total >= MaxPoints ? 1.2f : 1.08f);
            Node.ScaleTo(1, 0.3).With(Ease.CubicOut);
        }
    }

    public void Clear()
    {
        Node.StopTweens("count"); // stops only the counting: the tag may be fading out
        Kind = "";
        pointsText = "";
        Total = 0;
        tag.Hide();
    }

    private static int ParseTotal(string points)
    {
        int[] totals = [.. points.Split('/').Select(static number => int.TryParse(number, out int value) ? value : 0)];
        return totals.Where(static value => value <= MaxPoints).DefaultIfEmpty(totals.Min()).Max();
    }

    private static string NameOf(string kind) => kind switch
    {
        "point0" or "point-1" => "Đủ",
        "point-2" => "Quắc",
        "point-3" => "Non",
        "point5" => "Ngũ linh",
        "point10" => "Xì lát",
        "point20" => "Xì bàng",
        _ => "",
    };

    private TagColour ColourOf(string kind) => kind switch
    {
        "point-2" => TagColour.Red,
        "point-3" => TagColour.Soft,
        "point5" => TagColour.Cream,
        "point10" or "point20" => TagColour.Gold,
        _ => Total == MaxPoints ? TagColour.Gold : TagColour.Jade,
    };
}
