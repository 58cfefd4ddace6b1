/*
 * Asks for a day, month and year and hands a valid date to whoever opened the window. Open stores
 * the callback and empties the fields, and ConfirmDate checks the input with ParseDate. Invalid
 * input leaves the window open with an error message, so the callback receives only dates that
 * passed the check.
 */
using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Info;

/// <summary>A window in which the player enters a date as three numbers.</summary>
internal sealed class DatePopup : Component
{
    /// <summary>
    /// The first year that is accepted; 1919 is refused.
    /// </summary>
    private const int MinYear = 1920;
    private TextField dayField = null!, monthField = null!, yearField = null!;
    private Action<DateOnly>? onDateSelected;

    public static Node MakeNode(out DatePopup popup)
    {
        popup = new();
        Node window = Ui.Window("window", OnCanvas(618, 330, 470, 300), "Chọn ngày", null,
            Ui.Text("hint", Centre(235, 84).InParent, "(Vui lòng chọn ngày / tháng / năm)", TextStyles.Secondary),
            MakeNumberField("day", 34, 110, "Ngày", 2).AssignTo(out popup.dayField),
            MakeNumberField("month", 160, 110, "Tháng", 2).AssignTo(out popup.monthField),
            MakeNumberField("year", 286, 150, "Năm", 4).AssignTo(out popup.yearField),
            Ui.Button("choose", InParent(34, 200, 402, 60), "Chọn", clicked: popup.ConfirmDate, shortcut: Key.Enter));
        return Ui.Dialog("date popup", window, hasCloseButton: true, closesOnOutsidePress: true).With(popup);
    }

    /// <summary>
    /// With gaps of 16 the three fields span 34 to 436, the same as the button below: 34 + 110 + 16
    /// = 160, 160 + 110 + 16 = 286, 286 + 150 = 436.
    /// </summary>
    private static Node MakeNumberField(string name, float x, float width, string text, int maxLength) =>
        Ui.Field(name, InParent(x, 112, width, 58), text, kind: TextFieldKind.Number, maxLength: maxLength);

    public void Open(Action<DateOnly> onSelected)
    {
        // One window serves several callers, so each opening replaces the callback of the one
        // before.
        this.onDateSelected = onSelected;
        dayField.Text = monthField.Text = yearField.Text = "";
        Node.Get<Popup>().Open();
        Host.Input.SetFocus(dayField);
    }

    private void ConfirmDate()
    {
        // The day must exist in the calendar: 31, 2, 2024 gives null. The upper limit compares
        // only years, so a later day of this year passes.
        if (ParseDate(dayField.Text, monthField.Text, yearField.Text, Host.LocalTime.Year) is not { } date)
        {
            Host.Get<AppUtil>().ShowMessage("Sai định dạng");
            return;
        }

        Node.Get<Popup>().Close();
        onDateSelected?.Invoke(date);
    }

    /// <summary>Returns null if the numbers are not a date, or if the year is before 1920 or after this year.</summary>
    internal static DateOnly? ParseDate(string day, string month, string year, int thisYear) =>
        year.Length == 4
        && DateOnly.TryParseExact($"{day}-{month}-{year}", "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateOnly date)
        && date.Year >= MinYear && date.Year <= thisYear
            ? date
            : null;
}
