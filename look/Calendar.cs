using SkiaSharp;

namespace Korval.Look;

/// <summary>A month whose days can be chosen.</summary>
public sealed class Calendar : Component
{
    private static readonly Surface chosenCell = new(Palette.GoldFace, 11) { Shadow = (3, 3, 0.4f) };
    private static readonly Surface todayCell = new(SKColors.Transparent, 11) { Line = Palette.Gold2 };
    private static readonly TextStyle open = new(19, Weight.SemiBold, Palette.Cream);
    private static readonly TextStyle closed = open.In(SKColor.Parse("#5A68B0"));
    private static readonly TextStyle marked = open with { Weight = Weight.ExtraBold };
    private DateOnly month;

    // Its parts, filled in by the look.
    internal Button back = null!, next = null!;
    internal Label title = null!;
    internal Node days = null!;

    public DateOnly? Chosen { get; private set; }

    /// <summary>Days outside cannot be chosen.</summary>
    public DateOnly Earliest { get; set; } = DateOnly.MinValue;
    public DateOnly Latest { get; set; } = DateOnly.MaxValue;

    /// <summary>Told of the player's choice.</summary>
    public Action<DateOnly>? Changed { get; set; }

    private DateOnly Today => DateOnly.FromDateTime(Host.Today.DateTime);

    protected override void OnCreated()
    {
        back.LayoutClicked = () => ShowMonth(month.AddMonths(-1));
        next.LayoutClicked = () => ShowMonth(month.AddMonths(1));
        foreach (Node cell in days.Children)
        {
            cell.Get<Button>().LayoutClicked = () => Press(cell.Index);
        }

        Show(Chosen);
    }

    /// <summary>Marks a day and opens its month; without one the present month opens.</summary>
    public void Show(DateOnly? day)
    {
        Chosen = day;
        if (!IsLive)
        {
            return;
        }

        DateOnly shown = day ?? Today;
        ShowMonth(shown < Earliest ? Earliest : shown > Latest ? Latest : shown);
    }

    private void ShowMonth(DateOnly any)
    {
        month = new(any.Year, any.Month, 1);
        title.Text = $"Tháng {month.Month}, {month.Year}";
        back.Usable = month > Earliest;
        next.Usable = (month.Year, month.Month).CompareTo((Latest.Year, Latest.Month)) < 0;
        int length = DateTime.DaysInMonth(month.Year, month.Month);
        foreach (Node cell in days.Children)
        {
            int number = cell.Index - Before + 1;
            cell.Active = number >= 1 && number <= length;
            if (cell.Active)
            {
                Fill(cell, month.AddDays(number - 1));
            }
        }
    }

    private void Fill(Node cell, DateOnly day)
    {
        bool usable = day >= Earliest && day <= Latest, chosen = day == Chosen, today = day == Today;
        cell.Get<Button>().Usable = usable;
        cell.Get<Skin>().Drawing = chosen ? chosenCell : today ? todayCell : null;
        Label label = cell.Get<Label>("number");
        label.Text = day.Day.ToString();
        label.Style = chosen ? marked.In(Palette.Brown) : !usable ? closed : today ? marked : open;
    }

    /// <summary>Cells before the first of the month; weeks begin on Monday.</summary>
    private int Before => ((int)month.DayOfWeek + 6) % 7;

    private void Press(int index)
    {
        DateOnly day = month.AddDays(index - Before);
        Show(day);
        Changed?.Invoke(day);
    }
}

public static partial class Ui
{
    public const float CalendarWidth = 380, CalendarHeight = 386;

    private static readonly string[] weekdays = ["T2", "T3", "T4", "T5", "T6", "T7", "CN"];

    /// <summary>A month with its days, on its own plate.</summary>
    public static Node Calendar(string name, float x, float y, Action<DateOnly>? changed = null)
    {
        Calendar calendar = new() { Changed = changed };
        Node days = calendar.days = Group("days", Box.In(19, 104, 342, 270));
        for (int i = 0; i < 42; i++)
        {
            days.Add(Pressable("day", Box.In(i % 7 * 50, i / 7 * 46, 42, 40), null, new() { Light = 0.14f, Radius = 11, PressedScale = 0.94f, OffAlpha = 1 },
                new Skin(), new Node("number", Box.All, new Label("", Texts.Body))));
        }

        Node node = Surface(name, Box.In(x, y, CalendarWidth, CalendarHeight), Drop.Plate with { Radius = 18 }, new Cover(),
            RoundButton("back", Box.InDisc(38, 38, 22), "back").As(out calendar.back),
            Text("month", TextPlace.Mid(190, 46, 250).Inside, "", new(22, Weight.ExtraBold, SKColors.White)).As(out calendar.title),
            RoundButton("next", Box.InDisc(342, 38, 22), "next").As(out calendar.next),
            days);
        for (int i = 0; i < weekdays.Length; i++)
        {
            node.Add(Text("weekday", TextPlace.Mid(40 + 50 * i, 92).Inside, weekdays[i], new(16, Weight.Bold, Palette.Caption)));
        }

        return node.With(calendar);
    }
}
