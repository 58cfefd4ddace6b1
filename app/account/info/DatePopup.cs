using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Info;

/// <summary>A day typed as three numbers.</summary>
internal sealed class DatePopup : Component
{
    private const int MinYear = 1920;
    private TextField dayField = null!, monthField = null!, yearField = null!;
    private Action<DateOnly>? onDateSelected;

    public static Node Make(out DatePopup popup)
    {
        DatePopup made = popup = new();
        return Ui.Dialog("date popup", Ui.Window("window", On(618, 330, 470, 300), "Chọn ngày", null,
            Ui.Text("hint", Centre(235, 84).InParent, "(Vui lòng chọn ngày / tháng / năm)", TextStyles.Secondary),
            NumberField("day", 34, 110, "Ngày", 2).AssignTo(out made.dayField),
            NumberField("month", 160, 110, "Tháng", 2).AssignTo(out made.monthField),
            NumberField("year", 286, 150, "Năm", 4).AssignTo(out made.yearField),
            Ui.Button("choose", InParent(34, 200, 402, 60), "Chọn", clicked: made.ConfirmDate, shortcut: Key.Enter)), close: true, closesOnOutsidePress: true).With(made);
    }

    private static Node NumberField(string name, float x, float width, string text, int maxLength) =>
        Ui.Field(name, InParent(x, 112, width, 58), text, kind: TextFieldKind.Number, maxLength: maxLength);

    public void Open(Action<DateOnly> onSelected)
    {
        this.onDateSelected = onSelected;
        dayField.Text = monthField.Text = yearField.Text = "";
        Node.Get<Popup>().Open();
        Host.Input.SetFocus(dayField);
    }

    private void ConfirmDate()
    {
        if (ParseDate(dayField.Text, monthField.Text, yearField.Text, Host.LocalTime.Year) is not { } typed)
        {
            Host.Get<AppUtil>().ShowMessage("Sai định dạng");
            return;
        }

        Node.Get<Popup>().Close();
        onDateSelected?.Invoke(typed);
    }

    /// <summary>None for what is no day of the past hundred years.</summary>
    internal static DateOnly? ParseDate(string day, string month, string year, int thisYear) =>
        year.Length == 4 && DateOnly.TryParseExact($"{day}-{month}-{year}", "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateOnly typed)
        && typed.Year >= MinYear && typed.Year <= thisYear
            ? typed
            : null;
}
