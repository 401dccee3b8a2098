/*
 * Holds the text and optional image of one dropdown entry; without arguments the text is empty,
 * not null, and the image null.
 */
namespace Engine;

/// <summary>One entry of a <see cref="Dropdown"/>.</summary>
[Authored]
public sealed record DropdownOption
{
    public DropdownOption() { }

    public DropdownOption(string text, Sprite? image = null)
    {
        Text = text;
        Image = image;
    }

    [Authored]
    public string Text { get; set; } = "";

    [Authored]
    public Sprite? Image { get; set; }
}
