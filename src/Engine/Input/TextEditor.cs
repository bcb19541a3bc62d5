/*
 * Keeps typed characters in a list and a caret as an index into it, from 0 to the count. Type
 * inserts at the caret; Press carries out the editing keys and pastes by way of Type. Before and
 * After tell where a step ends, so that a surrogate pair is crossed or removed whole.
 */
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>A text that is being typed, with its caret.</summary>
public sealed class TextEditor
{
    readonly List<char> letters = [];

    /// <summary>
    /// A view into the list's own memory, not a copy: read it before the next edit, which may shift
    /// the characters or change the array.
    /// </summary>
    public ReadOnlySpan<char> Text => CollectionsMarshal.AsSpan(letters);

    /// <summary>The character before which the caret stands.</summary>
    public int Caret { get; private set; }

    public int MostCharacters { get; set; } = 200;

    /// <summary>Otherwise it is a single line.</summary>
    public bool TakesLines { get; set; }

    /// <summary>Rises with each change of text or caret.</summary>
    public int Version { get; private set; }

    public void Set(ReadOnlySpan<char> text)
    {
        letters.Clear();
        letters.AddRange(text[..Math.Min(text.Length, MostCharacters)]);
        Caret = letters.Count;
        Version++;
    }

    public void MoveCaret(int to)
    {
        Caret = Math.Clamp(to, 0, letters.Count);
        // Never between the halves of a surrogate pair: in a text of one such pair, 1 becomes 0.
        if (Caret > 0 && Caret < letters.Count && char.IsLowSurrogate(letters[Caret])) Caret--;
        Version++;
    }

    public void Type(char letter)
    {
        // The limit holds for every letter, a line break too. A refused letter leaves Version as
        // it was.
        if (char.IsControl(letter) && !(TakesLines && letter == '\n') || letters.Count >= MostCharacters) return;
        letters.Insert(Caret++, letter);
        Version++;
    }

    /// <summary>Whether the key means something in a line of text.</summary>
    public bool Press(KeyCode key)
    {
        switch (key)
        {
            case KeyCode.Backspace:
                var start = Before(Caret);
                letters.RemoveRange(start, Caret - start);
                Caret = start;
                break;
            case KeyCode.Delete:
                letters.RemoveRange(Caret, After(Caret) - Caret);
                break;
            case KeyCode.Left:
                Caret = Before(Caret);
                break;
            case KeyCode.Right:
                Caret = After(Caret);
                break;
            case KeyCode.Home:
                Caret = 0;
                break;
            case KeyCode.End:
                Caret = letters.Count;
                break;
            case KeyCode.V when Input.IsShortcutHeld:
                // Type filters the clipboard as well: a single line loses the line breaks, and
                // what exceeds the limit is dropped.
                foreach (var letter in Host.Clipboard) Type(letter);
                break;
            default:
                return false;
        }

        Version++;
        return true;
    }

    /// <summary>
    /// Gives 0 at the start, so Backspace removes nothing there.
    /// </summary>
    int Before(int place) => place < 2 || !char.IsSurrogatePair(letters[place - 2], letters[place - 1]) ? Math.Max(place - 1, 0) : place - 2;

    int After(int place) => place + 2 > letters.Count || !char.IsSurrogatePair(letters[place], letters[place + 1]) ? Math.Min(place + 1, letters.Count) : place + 2;
}
