/*
 * Checks the three password fields and sends the change through AccountRequests.ChangePassword.
 * Every edit and every failed check passes through ShowError, which keeps the message, the field
 * marks and the confirm button in step. After a successful change the form empties itself and then
 * informs its owner through PasswordChanged.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Profile;

/// <summary>The form for changing the password. The server decides which passwords it accepts.</summary>
internal sealed class PasswordForm : Component
{
    private const float Width = 560, Height = 418, FieldSpacing = 102;

    private TextField input_passOld = null!, input_passNew1 = null!, input_passNew2 = null!;
    private Label message = null!;
    private Button confirmButton = null!;

    /// <summary>Called when the password has been changed.</summary>
    public required Action PasswordChanged { get; init; }

    /// <summary>
    /// The array is created at the first read and then kept, so it must not be read before MakeNode
    /// has assigned the three fields.
    /// </summary>
    private TextField[] Fields => field ??= [input_passOld, input_passNew1, input_passNew2];

    /// <param name="box">The position of the form. Its size is fixed.</param>
    public static Node MakeNode(Box box, PasswordForm form) => Ui.Group("password form", box with { Width = Width, Height = Height },
        MakePasswordField("old", 0, "Mật khẩu cũ").AssignTo(out form.input_passOld),
        MakePasswordField("new", 1, "Mật khẩu mới").AssignTo(out form.input_passNew1),
        MakePasswordField("again", 2, "Nhập lại mật khẩu mới").AssignTo(out form.input_passNew2),
        Ui.Text("error", Left(4, 318, Width - 8).InParent, "", TextStyles.Error).AssignTo(out form.message),
        Ui.Button("confirm", InParent(0, 346, Width, 66), "Xác nhận", clicked: form.button_OKChangePass, fontSize: 27)
            .AssignTo(out form.confirmButton),
        form);

    /// <summary>
    /// The index sets the vertical place: 0, 1 and 2 give 30, 132 and 234. The last field ends at
    /// 292, above the error text at 318.
    /// </summary>
    private static Node MakePasswordField(string name, int index, string text) =>
        Ui.Field(name, InParent(0, 30 + index * FieldSpacing, Width, 58), text, "lock", TextFieldKind.Password, Credentials.MaxPasswordLength)
            .With(Ui.Text("label", Left(4, -10).InParent, text, TextStyles.Label));

    protected override void OnCreated()
    {
        foreach (TextField input in Fields)
        {
            // Any edit removes the old error and decides anew whether the confirm button can be
            // used.
            input.Changed = _ => ShowError("", null);
            input.Submitted = _ => button_OKChangePass();
        }
    }

    protected override void OnEnable()
    {
        Clear();
        Host.Input.SetFocus(input_passOld);
    }

    private void Clear()
    {
        foreach (TextField input in Fields)
        {
            input.Text = "";
        }

        ShowError("", null);
    }

    /// <summary>
    /// Null for invalidField clears all the marks, because no field equals null. The button becomes
    /// usable once no field is empty; whether the new passwords match is checked only on
    /// confirmation.
    /// </summary>
    private void ShowError(string text, TextField? invalidField)
    {
        message.Text = text;
        foreach (TextField input in Fields)
        {
            input.Node.Get<FieldLook>().HasError = input == invalidField;
        }

        confirmButton.Usable = Array.TrueForAll(Fields, static input => input.Text.Length > 0);
        if (invalidField != null)
        {
            Host.Input.SetFocus(invalidField);
            invalidField.SelectHiddenPassword();
        }
    }

    /// <summary>
    /// Submitting from a field also leads here, whatever the state of the button, so empty fields
    /// are checked again. The first failed check wins: "abc" and "abd" as new passwords mark the
    /// third field. While the button is waiting for a reply, another submission does nothing.
    /// </summary>
    private void button_OKChangePass()
    {
        string oldPassword = input_passOld.Text;
        string newPassword = input_passNew1.Text;
        string repeatedPassword = input_passNew2.Text;
        if (oldPassword.Length == 0)
        {
            ShowError("Mật khẩu cũ không được để trống", input_passOld);
        }
        else if (newPassword.Length == 0 || repeatedPassword.Length == 0)
        {
            ShowError("Mật khẩu mới không được để trống", newPassword.Length == 0 ? input_passNew1 : input_passNew2);
        }
        else if (newPassword != repeatedPassword)
        {
            ShowError("Hai mật khẩu không khớp", input_passNew2);
        }
        else if (!confirmButton.Waiting)
        {
            this.ChangePassword(oldPassword, newPassword, confirmButton, OnChangePassword);
        }
    }

    private void OnChangePassword()
    {
        // Emptied first, so the passwords are gone from the fields before the owner reacts, for
        // example by closing the popup.
        Clear();
        PasswordChanged();
    }
}
