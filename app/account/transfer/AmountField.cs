using System.Globalization;

namespace Korval.AccountUi.Transfer;

/// <summary>Writes a sum of Gold in groups of three while it is typed.</summary>
internal sealed class AmountField : Component
{
    private const int MostDigits = 18;
    private bool writing;

    public Action? Changed { get; set; }

    private TextField Field => Node.Get<TextField>();

    /// <summary>A whole number from 1 on, or none.</summary>
    public long? Amount => long.TryParse(Field.Text.Replace(",", ""), NumberStyles.None, CultureInfo.InvariantCulture, out long amount) && amount > 0 ? amount : null;

    protected override void OnCreated() => Field.Changed = Group;

    // What is no sum stays as typed, so that nobody sends what he did not mean.
    private void Group(string typed)
    {
        string digits = typed.Replace(",", "");
        if (!writing && digits.Length is > 0 and <= MostDigits && digits.All(char.IsAsciiDigit))
        {
            int after = typed.Length - Field.Selection.Start - typed[Field.Selection.Start..].Count(static letter => letter == ',');
            writing = true;
            Field.Text = long.Parse(digits, CultureInfo.InvariantCulture).ToString("N0", CultureInfo.InvariantCulture);
            writing = false;
            Field.Select(PlaceBefore(Field.Text, after), 0); // the same digits stand behind the caret
        }

        Changed?.Invoke();
    }

    private static int PlaceBefore(string text, int digits)
    {
        int at = text.Length;
        while (digits > 0 && at > 0)
        {
            digits -= text[--at] == ',' ? 0 : 1;
        }

        return at;
    }
}
