using System.Globalization;

namespace Korval.Look;

/// <summary>A field for a day. The player types the day as 31-12-2026 or selects it in a calendar below the field.</summary>
public sealed class DayField : DropdownBase
{
    private const string DayFormat = "dd-MM-yyyy";
    private static readonly string[] acceptedFormats = ["d-M-yyyy", "d/M/yyyy", "d.M.yyyy"];
    private static readonly string[] shortYearFormats = ["d-M-yy", "d/M/yy", "d.M.yy"];
    private Calendar? calendar;

    private DayField() { }

    public static Node MakeNode(string name, Box box)
    {
        DayField field = new();
        return new(name, box,
            field,
            new FieldLook(),
            new PointerListener { Clicked = () => field.Open() },
            new TextField { Style = TextStyles.Body, RightPadding = 62, MaxLength = 10, Placeholder = "31-12-2026" },
            Ui.Icon("calendar", Box.InParent(box.Width - 48, (box.Height - 28) / 2, 28, 28), Palette.MutedBlue));
    }

    public DateOnly? Day { get; private set; }
    public DateOnly LatestDay { get; set; } = DateOnly.MaxValue;

    private TextField Field => Node.Get<TextField>();

    protected override void OnCreated()
    {
        Field.Changed = typed => ApplyTypedDay(typed, acceptedFormats);
        Field.FocusLost = typed =>
        {
            ApplyTypedDay(typed, shortYearFormats); // only now, because 5/1/20 can be the beginning of 5/1/2026
            Show(Day); // if the typed text is not a valid day, shows the last valid day again
        };
    }

    public void Show(DateOnly? day)
    {
        Day = day;
        Field.Text = day?.ToString(DayFormat, CultureInfo.InvariantCulture) ?? "";
    }

    private void ApplyTypedDay(string typed, string[] formats)
    {
        if (DateOnly.TryParseExact(typed, formats, CultureInfo.InvariantCulture, DateTimeStyles.None, out DateOnly day)
            && day <= LatestDay && day != Day)
        {
            Day = day;
            calendar?.Show(day);
        }
    }

    private void Open()
    {
        Node calendarNode = Calendar.MakeNode("calendar", 0, 0, day =>
        {
            Close();
            Field.Text = day.ToString(DayFormat, CultureInfo.InvariantCulture);
        }).AssignTo(out Calendar newCalendar);
        newCalendar.LatestDay = LatestDay;
        newCalendar.Show(Day);
        calendar = newCalendar;
        Open(calendarNode, horizontalAlign: 0.5f);
        Host.Input.SetFocus(Field); // so that the player can also type the day while the calendar is open
    }
}
