namespace Korval.Boot.Login;

/// <summary>Shows what is wrong with the content of a text field. The message fades out, or disappears when the player types.</summary>
internal sealed class FieldErrorMessage(Node message) : Component
{
    private const double FadeSeconds = 2;
    private string placeholder = "";

    private TextField Field => Node.Get<TextField>();

    protected override void OnCreated()
    {
        placeholder = Field.Placeholder;
        Field.Changed += _ => Hide();
    }

    protected override void OnDisable() => Hide();

    public void Show(string text)
    {
        message.SetText(text);
        message.Active = true;
        message.Alpha = 1;
        Node.Get<FieldLook>().HasError = true;
        Field.Placeholder = ""; // an empty field shows the message instead
        message.FadeTo(0, FadeSeconds).With(Ease.QuintIn).Then(Hide); // readable for most of this time
        Host.Input.SetFocus(Field);
        Field.SelectHiddenPassword();
    }

    private void Hide()
    {
        message.StopTweens("alpha");
        message.Active = false;
        Node.Get<FieldLook>().HasError = false;
        Field.Placeholder = placeholder;
    }
}
