using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Info;

/// <summary>A day typed as three numbers.</summary>
internal sealed class DatePopup : Component
{
    private const int FirstYear = 1920;
    private TextField day = null!, month = null!, year = null!;
    private Action<DateOnly>? chosen;

    public static Node Make(out DatePopup popup)
    {
        DatePopup made = popup = new();
        return Ui.Dialog("date popup", Ui.Window("window", On(618, 330, 470, 300), "Chọn ngày", null,
            Ui.Text("hint", Mid(235, 84).Inside, "(Vui lòng chọn ngày / tháng / năm)", Texts.Secondary),
            Number("day", 34, 110, "Ngày", 2).As(out made.day),
            Number("month", 160, 110, "Tháng", 2).As(out made.month),
            Number("year", 286, 150, "Năm", 4).As(out made.year),
            Ui.Button("choose", In(34, 200, 402, 60), "Chọn", clicked: made.DoDateSelect, shortcut: Key.Enter)), close: true, pressBeside: true).With(made);
    }

    private static Node Number(string name, float x, float width, string text, int letters) =>
        Ui.Field(name, In(x, 112, width, 58), text, kind: TextFieldKind.Number, limit: letters);

    public void Open(Action<DateOnly> chosen)
    {
        this.chosen = chosen;
        day.Text = month.Text = year.Text = "";
        Node.Get<Popup>().Open();
        Host.Input.SetFocus(day);
    }

    private void DoDateSelect()
    {
        if (Read(day.Text, month.Text, year.Text, Host.Today.Year) is not { } typed)
        {
            Host.Get<AppUtil>().ShowMessage("Sai định dạng");
            return;
        }

        Node.Get<Popup>().Close();
        chosen?.Invoke(typed);
    }

    /// <summary>None for what is no day of the past hundred years.</summary>
    internal static DateOnly? Read(string day, string month, string year, int thisYear) =>
        year.Length == 4 && DateOnly.TryParseExact($"{day}-{month}-{year}", "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateOnly typed)
        && typed.Year >= FirstYear && typed.Year <= thisYear
            ? typed
            : null;
}
