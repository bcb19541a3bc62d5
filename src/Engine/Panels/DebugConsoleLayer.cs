using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

sealed class DebugConsoleLayer : ScreenLayer
{
    const int Columns = 3;
    const float Margin = 40, Top = 170, RowHeight = 104, Gap = 14;

    static readonly TextLook nameLook = new() { Size = 32 };
    static readonly TextLook variableLook = new() { Size = 32, Align = TextAlign.Left, Outline = Color.Clear };
    static readonly TextLook valueLook = new() { Size = 34, Outline = Color.Clear };
    static readonly TextLook searchLook = new() { Size = 38, Align = TextAlign.Left, Outline = Color.Clear };
    static readonly TextLook hintLook = searchLook with { Color = InterfaceColors.Gray };
    static readonly PanelLook buttonLook = PanelLook.Button(InterfaceColors.Violet) with { Corner = 26, ShadowBlur = 0, ShadowDrop = 0 };
    static readonly PanelLook rowLook = PanelLook.Groove with { Corner = 26 };
    static readonly PanelLook onLook = PanelLook.Button(InterfaceColors.Progress.Shaded(-0.1f)) with { Corner = 1000, ShadowBlur = 0, ShadowDrop = 0, Lip = 5 };
    static readonly PanelLook offLook = PanelLook.Button(InterfaceColors.Gray.Shaded(-0.2f)) with { Corner = 1000, ShadowBlur = 0, ShadowDrop = 0, Lip = 5 };

    readonly List<DebugEntry> entries = [];
    readonly List<Cell> cells = [];
    readonly Scroller scroller = new();
    readonly TextEditor search = new(), value = new();
    readonly TextBlock searchText = new(searchLook), valueText = new(valueLook);
    readonly PanelButton close;
    DebugVariable? edited;
    DebugEntry? pressed;
    float pressedDistance;
    bool isOpen, hasChanged, cellsAreOld = true;

    public DebugConsoleLayer()
    {
        close = new PanelButton("X", PanelLook.Button(InterfaceColors.Alert), () => SetOpen(false));
        ScreenLayers.Add(this, ProgramPanels.LayerOrder - 1, Lifetime.Eternal);
        Frame.On(FrameStep.Interface, Lifetime.Eternal, Update);
    }

    public override bool HasChanged => hasChanged;

    public override bool TakesKeys => isOpen;

    static SKRect SearchBox => SKRect.Create(Margin, 40, ScreenLayers.Size.X - 2 * Margin - 130, 100);

    static SKRect List => new(Margin, Top, ScreenLayers.Size.X - Margin, ScreenLayers.Size.Y - 30);

    public void Add(Lifetime lifetime, DebugEntry entry)
    {
        if (lifetime.IsEnded) return;
        entries.Add(entry);
        ShowAnew();
        lifetime.Register(() =>
        {
            entries.Remove(entry);
            ShowAnew();
        });
    }

    public void ShowChange() => hasChanged |= isOpen;

    public override bool Takes(Vector2 point) => isOpen;

    public override void OnWheel(Vector2 point, float amount) => scroller.Turn(amount);

    public override void OnPointer(in Pointer pointer)
    {
        if (!isOpen) return;
        hasChanged = true;
        close.OnPointer(pointer);
        if (pointer.Phase == PointerPhase.Pressed)
        {
            if (List.Contains(pointer.Position.X, pointer.Position.Y) && !scroller.Catch()) pressed = EntryAt(pointer.Position);
            pressedDistance = 0;
            if (SearchBox.Contains(pointer.Position.X, pointer.Position.Y)) edited = null;
            return;
        }

        pressedDistance += Math.Abs(pointer.Movement.Y);
        if (scroller.IsDragged || pressedDistance > Scroller.DragThreshold)
        {
            pressed = null;
            scroller.Drag(pointer.Movement.Y);
        }

        if (pointer.IsDown) return;
        scroller.Release();
        var entry = pressed;
        pressed = null;
        if (entry is not null && pointer.Phase == PointerPhase.Released && EntryAt(pointer.Position) == entry) Act(entry);
    }

    public override void OnKey(KeyCode key)
    {
        hasChanged = true;
        if (edited is null)
        {
            if (key is KeyCode.F1 or KeyCode.Escape) SetOpen(false);
            else if (search.Press(key)) ShowAnew();
        }
        else if (key is KeyCode.Escape or KeyCode.F1) edited = null;
        else if (key != KeyCode.Enter) value.Press(key);
        else if (edited.TryEnter(value.Text)) edited = null;
    }

    public override void OnText(char letter)
    {
        hasChanged = true;
        (edited is null ? search : value).Type(letter);
        if (edited is null) ShowAnew();
    }

    public override SKRect? Find(string text)
    {
        if (!isOpen) return null;
        Arrange();
        foreach (var cell in cells)
        {
            if (cell.Entry.Name != text) continue;
            if (PlaceOf(cell) is var place && (place.Top < List.Top || place.Bottom > List.Bottom))
            {
                scroller.JumpTo(cell.Box.Top - List.Height / 2);
                hasChanged = true;
            }

            return PlaceOf(cell);
        }

        return null;
    }

    void Act(DebugEntry entry)
    {
        edited = null;
        switch (entry)
        {
            case DebugButton button:
                button.Action();
                break;
            case DebugVariable { Flag: { } flag } variable:
                variable.TryEnter(flag ? "false" : "true");
                break;
            case DebugVariable variable:
                edited = variable;
                value.Set(variable.Text);
                break;
        }
    }

    void Update()
    {
        if (!isOpen && Input.IsPressed(KeyCode.F1)) SetOpen(true);
        else if (isOpen && scroller.Update()) hasChanged = true;
    }

    void SetOpen(bool open)
    {
        isOpen = open;
        hasChanged = true;
        edited = null;
        pressed = null;
        search.Set("");
        ShowAnew();
    }

    void ShowAnew()
    {
        cellsAreOld = true;
        hasChanged |= isOpen;
    }

    /// <summary>Variables first, a row each; then the buttons.</summary>
    void Arrange()
    {
        if (!cellsAreOld) return;
        cellsAreOld = false;
        cells.Clear();
        var wanted = search.Text.ToString();
        var width = List.Width;
        var y = 0f;
        foreach (var entry in entries)
        {
            if (entry is not DebugVariable || !entry.Name.Contains(wanted, StringComparison.OrdinalIgnoreCase)) continue;
            cells.Add(new Cell(entry, SKRect.Create(0, y, width, RowHeight - Gap)));
            y += RowHeight;
        }

        var column = 0;
        var buttonWidth = (width - Gap * (Columns - 1)) / Columns;
        foreach (var entry in entries)
        {
            if (entry is not DebugButton || !entry.Name.Contains(wanted, StringComparison.OrdinalIgnoreCase)) continue;
            cells.Add(new Cell(entry, SKRect.Create(column * (buttonWidth + Gap), y, buttonWidth, RowHeight - Gap)));
            if (++column < Columns) continue;
            column = 0;
            y += RowHeight;
        }

        scroller.SetRange(y + (column > 0 ? RowHeight : 0) - List.Height);
    }

    SKRect PlaceOf(Cell cell)
    {
        var place = cell.Box;
        place.Offset(List.Left, List.Top - scroller.Offset);
        return place;
    }

    DebugEntry? EntryAt(Vector2 point)
    {
        Arrange();
        foreach (var cell in cells)
            if (PlaceOf(cell).Contains(point.X, point.Y))
                return cell.Entry;
        return null;
    }

    public override void Paint(Painter painter)
    {
        hasChanged = false;
        if (!isOpen) return;

        Arrange();
        var size = ScreenLayers.Size;
        painter.Box(new SKRect(0, 0, size.X, size.Y), InterfaceColors.Panel.WithAlpha(0.94f));
        PaintSearch(painter);
        close.Box = SKRect.Create(size.X - Margin - 104, 36, 104, 104);
        close.Paint(painter);

        using var clip = painter.Clip(List);
        foreach (var cell in cells)
        {
            var place = PlaceOf(cell);
            if (place.Bottom < List.Top || place.Top > List.Bottom) continue;
            if (cell.Entry is DebugVariable variable) PaintVariable(painter, variable, place);
            else
            {
                var inside = painter.Panel(place, buttonLook, pressed == cell.Entry ? 1 : 0);
                inside.Inflate(-10, 0);
                painter.Text(cell.Entry.Name, inside, nameLook);
            }
        }
    }

    void PaintSearch(Painter painter)
    {
        var field = painter.Panel(SearchBox, PanelLook.Groove);
        field.Inflate(-36, 0);
        if (search.Text.Length == 0) painter.Text("Search", field, hintLook);
        searchText.Set(search.Text);
        painter.Text(searchText, field);
        if (edited is null) PaintCaret(painter, searchText, search, field);
    }

    void PaintVariable(Painter painter, DebugVariable variable, SKRect place)
    {
        var inside = painter.Panel(place, rowLook);
        inside.Inflate(-28, 0);
        painter.Text(variable.Name, inside with { Right = inside.Right - 320 }, variableLook);
        if (variable.Flag is { } flag)
        {
            var box = SKRect.Create(inside.Right - 130, inside.MidY - 32, 130, 64);
            var knob = painter.Panel(box, flag ? onLook : offLook);
            painter.Circle(new Vector2(flag ? knob.Right - 26 : knob.Left + 26, knob.MidY), 20, Color.White);
            return;
        }

        var field = painter.Panel(SKRect.Create(inside.Right - 300, inside.MidY - 34, 300, 68), rowLook with { Fill = edited == variable ? InterfaceColors.Violet.Shaded(-0.4f) : InterfaceColors.Panel });
        if (edited != variable)
        {
            painter.Text(variable.Text, field, valueLook);
            return;
        }

        valueText.Set(value.Text);
        painter.Text(valueText, field);
        PaintCaret(painter, valueText, value, field);
    }

    static void PaintCaret(Painter painter, TextBlock text, TextEditor editor, SKRect field)
    {
        var caret = text.CaretAt(editor.Caret);
        painter.Box(SKRect.Create(field.Left + caret.Left, field.MidY - 24, 4, 48), InterfaceColors.Coin, 2);
    }

    readonly record struct Cell(DebugEntry Entry, SKRect Box);
}
