using System.Globalization;

namespace Korval.Look;

/// <summary>An input for a day: typed as 31-12-2026 or chosen in the calendar that opens below it.</summary>
public sealed class DayField : DropdownBase
{
    private const string Format = "dd-MM-yyyy";
    private Calendar? calendar;

    public DateOnly? Day { get; private set; }
    public DateOnly Earliest { get; set; } = DateOnly.MinValue;
    public DateOnly Latest { get; set; } = DateOnly.MaxValue;

    /// <summary>Told of the player's choice.</summary>
    public Action<DateOnly>? Changed { get; set; }

    private TextField Field => Node.Get<TextField>();

    protected override void OnCreated()
    {
        Field.Changed = ApplyTypedDay;
        Field.FocusLost = _ => Show(Day); // what is no day goes
    }

    public void Show(DateOnly? day)
    {
        Day = day;
        Field.Text = day?.ToString(Format, CultureInfo.InvariantCulture) ?? "";
    }

    private void ApplyTypedDay(string typed)
    {
        if (DateOnly.TryParseExact(typed, Format, CultureInfo.InvariantCulture, DateTimeStyles.None, out DateOnly day)
            && day >= Earliest && day <= Latest && day != Day)
        {
            Day = day;
            calendar?.Show(day);
            Changed?.Invoke(day);
        }
    }

    public void Open()
    {
        Node plate = Ui.Calendar("calendar", 0, 0, day =>
        {
            Close();
            Field.Text = day.ToString(Format, CultureInfo.InvariantCulture);
        }).AssignTo(out Calendar made);
        (made.Earliest, made.Latest) = (Earliest, Latest);
        made.Show(Day);
        calendar = made;
        Open(plate, align: 0.5f);
        Host.Input.SetFocus(Field); // it can be typed as well
    }
}

public static partial class Ui
{
    public static Node DayField(string name, Box box, DateOnly? day = null, Action<DateOnly>? changed = null)
    {
        DayField field = new() { Changed = changed };
        Node node = new(name, box,
            field,
            new FieldLook(),
            new PointerListener { Clicked = () => field.Open() },
            new TextField { Style = TextStyles.Body, RightPadding = 62, MaxLength = 10, Placeholder = "31-12-2026" },
            Icon("calendar", Box.InParent(box.Width - 48, (box.Height - 28) / 2, 28, 28), Palette.MutedBlue));
        field.Show(day);
        return node;
    }
}
