using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>What a hand is called and how many points it has. The number runs along with each card, up to 21 under the old name.</summary>
internal sealed class HandPoints : Component
{
    private const int MaxPoints = 21;
    private const double CountSeconds = 0.2;
    private TextTag tag = null!;
    private Label title = null!;
    private float minWidth;
    private string pointsText = "";

    public static Node Make(string name, float x, float y, float width, float height, float text)
    {
        HandPoints points = new();
        return new Node(name, Box.On(x - width / 2, y - height / 2, width, height), points, new TextTag { TextSize = text }.AssignTo(out points.tag),
            new Node("title", Box.FillParent, new Label("", TextStyles.Name).AssignTo(out points.title))).Hidden();
    }

    /// <summary>The server's word for what it is; empty while nobody may know.</summary>
    public string Kind { get; private set; } = "";

    /// <summary>The best of them where an ace counts either way, as in "5/15".</summary>
    public int Total { get; private set; }
    public bool IsBust => Kind == "point-2";
    public bool IsSpecial => Kind is "point10" or "point20";

    /// <summary>Too few points to stop at.</summary>
    public bool IsTooLow => Kind == "point-3";

    /// <summary>No further card is of any use.</summary>
    public bool IsFinal => IsBust || IsSpecial || Kind == "point5" || Total == MaxPoints;

    public string Text => tag.Text;

    protected override void OnCreated() => minWidth = Node.Width;

    public void Show(string kind, string points)
    {
        string before = pointsText;
        bool counts = Node.Active && !IsSpecial;
        (Kind, pointsText, Total) = (kind, points, ParseTotal(points));
        string name = NameOf(kind);
        if (name.Length == 0)
        {
            Clear();
        }
        else if (counts && int.TryParse(before, out int from) && int.TryParse(points, out int to) && from != to)
        {
            string old = tag.Text;
            Node.Animate("count", from, Math.Min(to, MaxPoints), CountSeconds, now => title.Text = old.Replace(before, $"{now:0}")).With(Ease.Linear).Then(() => SetText(name, pops: false));
        }
        else
        {
            SetText(name, pops: !counts);
        }
    }

    private void SetText(string name, bool pops)
    {
        tag.Show(IsSpecial ? name : $"{name} - {pointsText} điểm", ColourOf(Kind));
        Node.Width = Math.Max(minWidth, Node.Width);
        if (!pops)
        {
            Node.Scale = new(Total >= MaxPoints ? 1.2f : 1.08f);
            Node.ScaleTo(1, 0.3).With(Ease.CubicOut);
        }
    }

    public void Clear()
    {
        Node.StopTweens("count"); // and not the fading of what has just been cleared
        (Kind, pointsText, Total) = ("", "", 0);
        tag.Hide();
    }

    private static int ParseTotal(string points)
    {
        int[] all = [.. points.Split('/').Select(static number => int.TryParse(number, out int value) ? value : 0)];
        return all.Where(static value => value <= MaxPoints).DefaultIfEmpty(all.Min()).Max();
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
