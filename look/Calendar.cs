/*
 * Shows a month in 42 day buttons that are created once and refilled whenever the month or the
 * selection changes. MakeNode builds the nodes and OnCreated connects the buttons; Show, the
 * arrows and a click on a day all lead to ShowMonth, which sets firstDayOfMonth and fills the
 * cells. A cell stores no date: its position and firstDayOfMonth give the day, both for filling
 * and for clicking. Set EarliestDay and LatestDay before Show, because they are read only while a
 * month is shown.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>Shows a month, in which the player can select a day.</summary>
public sealed class Calendar : Component
{
    private const float Width = 380, Height = 386;
    /// <summary>
    /// Monday to Sunday, the same order that LeadingEmptyCellCount assumes.
    /// </summary>
    private static readonly string[] weekdays = ["T2", "T3", "T4", "T5", "T6", "T7", "CN"];
    private static readonly Surface selectedCellSurface = new(Palette.GoldFace, 11) { Shadow = (3, 3, 0.4f) };
    private static readonly Surface todayCellSurface = new(SKColors.Transparent, 11) { Line = Palette.Gold2 };
    private static readonly TextStyle normalStyle = new(19, FontWeight.SemiBold, Palette.Cream);
    private static readonly TextStyle disabledStyle = normalStyle.WithFill(SKColor.Parse("#5A68B0"));
    private static readonly TextStyle highlightedStyle = normalStyle with { Weight = FontWeight.ExtraBold };
    private Button previousMonthButton = null!, nextMonthButton = null!;
    private Label monthLabel = null!;
    private Node dayCells = null!;
    private DateOnly firstDayOfMonth;
    private DateOnly? selectedDay;

    /// <summary>
    /// Private because MakeNode must assign the buttons, label and cells before OnCreated uses
    /// them.
    /// </summary>
    private Calendar() { }

    /// <summary>Creates a calendar on a dark panel.</summary>
    public static Node MakeNode(string name, float x, float y, Action<DateOnly>? changed = null)
    {
        Calendar calendar = new() { Changed = changed };
        Node days = Ui.Group("days", Box.InParent(19, 104, 342, 270));
        calendar.dayCells = days;
        // Six weeks are needed: a month of 31 days that begins on a Sunday has 6 empty cells
        // before it and fills 37.
        for (int i = 0; i < 42; i++)
        {
            PressableLook look = new() { Light = 0.14f, Radius = 11, PressedScale = 0.94f, DisabledAlpha = 1 };
            // The remainder is the column and the quotient the row: cell 9 is in column 2 of row
            // 1, at 100, 46.
            days.Add(Ui.Pressable("day", Box.InParent(i % 7 * 50, i / 7 * 46, 42, 40), null, look,
                new DrawingView(),
                new Node("number", Box.FillParent, new Label("", TextStyles.Body))));
        }

        Surface background = DropdownBase.Background with { Radius = 18 };
        TextStyle monthStyle = new(22, FontWeight.ExtraBold, SKColors.White);
        Node node = Ui.Surface(name, Box.InParent(x, y, Width, Height), background,
            new InputBlocker(),
            Ui.RoundButton("back", Box.AroundPointInParent(38, 38, 22), "back").AssignTo(out calendar.previousMonthButton),
            Ui.Text("month", TextPosition.Centre(190, 46, 250).InParent, "", monthStyle).AssignTo(out calendar.monthLabel),
            Ui.RoundButton("next", Box.AroundPointInParent(342, 38, 22), "next").AssignTo(out calendar.nextMonthButton),
            days);
        TextStyle weekdayStyle = new(16, FontWeight.Bold, Palette.Caption);
        for (int i = 0; i < weekdays.Length; i++)
        {
            // 40 is the centre of the first column: the group begins at 19 and half a cell is 21.
            node.Add(Ui.Text("weekday", TextPosition.Centre(40 + 50 * i, 92).InParent, weekdays[i], weekdayStyle));
        }

        return node.With(calendar);
    }

    /// <summary>The first day that can be selected.</summary>
    public DateOnly EarliestDay { get; set; } = DateOnly.MinValue;
    /// <summary>
    /// This day can still be selected. A change does not refill the visible cells.
    /// </summary>
    public DateOnly LatestDay { get; set; } = DateOnly.MaxValue;

    /// <summary>Called when the player selects a day.</summary>
    private Action<DateOnly>? Changed { get; init; }

    private DateOnly Today => DateOnly.FromDateTime(Host.LocalTime.DateTime);

    protected override void OnCreated()
    {
        previousMonthButton.BeforeClicked = () => ShowMonth(firstDayOfMonth.AddMonths(-1));
        nextMonthButton.BeforeClicked = () => ShowMonth(firstDayOfMonth.AddMonths(1));
        foreach (Node cell in dayCells.Children)
        {
            // The index counts all children of the group, so it must contain nothing but the
            // cells, in order.
            cell.Get<Button>().BeforeClicked = () => SelectCell(cell.SiblingIndex);
        }

        Show(selectedDay);
    }

    /// <summary>Selects a day and shows its month. If the day is null, no day is selected and the current month is shown.</summary>
    public void Show(DateOnly? day)
    {
        selectedDay = day;
        // Until the calendar is in the scene the day is only stored, and OnCreated shows it later.
        if (!IsInScene)
        {
            return;
        }

        DateOnly visibleDay = day ?? Today;
        // The limits move only the visible month. The selected day stays as given, even outside
        // them.
        if (visibleDay < EarliestDay)
        {
            visibleDay = EarliestDay;
        }
        else if (visibleDay > LatestDay)
        {
            visibleDay = LatestDay;
        }

        ShowMonth(visibleDay);
    }

    private void ShowMonth(DateOnly day)
    {
        firstDayOfMonth = new(day.Year, day.Month, 1);
        monthLabel.Text = $"Tháng {firstDayOfMonth.Month}, {firstDayOfMonth.Year}";
        // With 15 March as the earliest day, April can go back but March cannot. In January of
        // year 1 the button is off, as DateOnly has no earlier month.
        previousMonthButton.Usable = firstDayOfMonth > EarliestDay;
        // Compares months, not days: with 15 March as the latest day, 1 March is earlier, yet
        // there must be no way on to April.
        nextMonthButton.Usable = (firstDayOfMonth.Year, firstDayOfMonth.Month).CompareTo((LatestDay.Year, LatestDay.Month)) < 0;
        int dayCount = DateTime.DaysInMonth(firstDayOfMonth.Year, firstDayOfMonth.Month);
        foreach (Node cell in dayCells.Children)
        {
            // August 2026 begins on a Saturday, so 5 cells are empty: cell 5 gets day 1 and cell
            // 35 gets day 31.
            int dayNumber = cell.SiblingIndex - LeadingEmptyCellCount + 1;
            cell.Active = dayNumber >= 1 && dayNumber <= dayCount;
            if (cell.Active)
            {
                FillCell(cell, firstDayOfMonth.AddDays(dayNumber - 1));
            }
        }
    }

    private void FillCell(Node cell, DateOnly day)
    {
        bool isUsable = day >= EarliestDay && day <= LatestDay;
        bool isToday = day == Today;
        Surface? background = isToday ? todayCellSurface : null;
        TextStyle numberStyle = isToday ? highlightedStyle : normalStyle;
        // The selection replaces the look of today. If today is outside the limits, it keeps its
        // outline but its number gets the disabled style.
        if (day == selectedDay)
        {
            background = selectedCellSurface;
            numberStyle = highlightedStyle.WithFill(Palette.Brown);
        }
        else if (!isUsable)
        {
            numberStyle = disabledStyle;
        }

        cell.Get<Button>().Usable = isUsable;
        cell.Get<DrawingView>().Drawing = background;
        Label label = cell.Get<Label>("number");
        label.Text = day.Day.ToString();
        label.Style = numberStyle;
    }

    /// <summary>The number of empty cells before the first day of the month. Weeks begin on Monday.</summary>
    private int LeadingEmptyCellCount => ((int)firstDayOfMonth.DayOfWeek + 6) % 7;

    private void SelectCell(int index)
    {
        // Reverses the calculation in ShowMonth, so both must count the empty cells in the same
        // way.
        DateOnly day = firstDayOfMonth.AddDays(index - LeadingEmptyCellCount);
        Show(day);
        // Show alone does not call this, so an owner can pass on a typed day without being called
        // back.
        Changed?.Invoke(day);
    }
}
