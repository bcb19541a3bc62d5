/*
 * Shows the registered entries as a list that can be searched and scrolled, and turns pointer and
 * keys into presses and entered values. Entries are laid out as cells by Arrange, which runs when
 * something needs the cells and they are old; painting, hits and arrow keys all go by those cells.
 * What is pressed goes through Act, which runs a button, flips a flag or opens a value for typing.
 * Changes are noted in hasChanged, directly or through ShowChange and ShowAnew, and Paint clears
 * it. While edited is set, typed keys belong to that variable, otherwise to the search.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>The console as it is seen: a search, the names of the groups, the list, and at the foot what the last press has brought.</summary>
sealed class DebugConsoleLayer : ScreenLayer
{
    const float Margin = 40, ChipHeight = 62, RowHeight = 96, HeadingHeight = 72, FootHeight = 72, Gap = 12;
    /// <summary>
    /// The least widths, with the gap after them. Columns finds how many fit, and the cells are
    /// then stretched to fill the row.
    /// </summary>
    const float ButtonWidth = 330, VariableWidth = 495, ChipWidth = 195;
    /// <summary>
    /// So many choices of a family take the width of two buttons.
    /// </summary>
    const int Choices = 6;

    static readonly TextLook nameLook = new() { Size = 30 };
    static readonly TextLook otherNameLook = new() { Size = 21, Outline = Color.Clear, Color = InterfaceColors.Coin };
    static readonly TextLook headingLook = new() { Size = 38, Align = TextAlign.Left, Color = InterfaceColors.Coin };
    static readonly TextLook variableLook = new() { Size = 28, Align = TextAlign.Left, Outline = Color.Clear };
    static readonly TextLook chipLook = new() { Size = 24, Outline = Color.Clear };
    static readonly TextLook valueLook = new() { Size = 30, Outline = Color.Clear };
    static readonly TextLook searchLook = new() { Size = 38, Align = TextAlign.Left, Outline = Color.Clear };
    static readonly TextLook hintLook = searchLook with { Color = InterfaceColors.Gray };
    static readonly PanelLook buttonLook = PanelLook.Button(InterfaceColors.Violet) with { Corner = 26, ShadowBlur = 0, ShadowDrop = 0 };
    static readonly PanelLook rowLook = PanelLook.Groove with { Corner = 26 };
    static readonly PanelLook onLook = PanelLook.Button(InterfaceColors.Progress.Shaded(-0.1f)) with { Corner = 1000, ShadowBlur = 0, ShadowDrop = 0, Lip = 5 };
    static readonly PanelLook offLook = PanelLook.Button(InterfaceColors.Gray.Shaded(-0.2f)) with { Corner = 1000, ShadowBlur = 0, ShadowDrop = 0, Lip = 5 };

    readonly List<DebugEntry> entries = [];
    /// <summary>
    /// Their boxes count from the top of the whole list, as if it weren't scrolled. PlaceOf turns
    /// them into places on the screen.
    /// </summary>
    readonly List<Cell> cells = [];
    /// <summary>
    /// Chip is a place on the screen, but Top is where the heading stands in the list, to be
    /// scrolled to.
    /// </summary>
    readonly List<(string Name, SKRect Chip, float Top)> groups = [];
    readonly Scroller scroller = new();
    readonly Field search = new(searchLook), value = new(valueLook);
    readonly PanelButton close;
    DebugVariable? edited;
    /// <summary>
    /// Pressed is what the pointer went down on, chosen is what has the frame and is pressed by
    /// Enter, and acting is the button whose action is running.
    /// </summary>
    DebugEntry? pressed, chosen, acting;
    DebugEntry? first, afterwards; // what has to be pressed before something else can be done
    IDisposable? listening;
    string told = "";
    float pressedDistance, arrangedWidth;
    bool isOpen, hasChanged, cellsAreOld = true;

    // Where the next cell goes.
    float x, y;

    /// <summary>
    /// Puts itself among the layers and into the frame for good, so one console is made and then
    /// opened and closed.
    /// </summary>
    public DebugConsoleLayer()
    {
        close = new PanelButton("X", PanelLook.Button(InterfaceColors.Alert), () => SetOpen(false));
        ScreenLayers.Add(this, ProgramPanels.LayerOrder - 1, Lifetime.Eternal);
        Frame.On(FrameStep.Interface, Lifetime.Eternal, Update);
    }

    public override bool HasChanged => hasChanged;

    public override bool TakesKeys => isOpen;

    public IReadOnlyList<DebugEntry> Entries => entries;

    /// <summary>
    /// Leaves 120 at the right for the closing button, which is 96 wide, and a gap of 24.
    /// </summary>
    static SKRect SearchBox => SKRect.Create(Margin, 30, ScreenLayers.Size.X - 2 * Margin - 120, 92);

    static float Width => ScreenLayers.Size.X - 2 * Margin;

    /// <summary>
    /// Begins below the last row of chips, so it is right once ArrangeChips has filled the groups.
    /// </summary>
    SKRect List => new(Margin, groups.Count == 0 ? 140 : groups[^1].Chip.Bottom + Gap, ScreenLayers.Size.X - Margin, ScreenLayers.Size.Y - FootHeight - Gap);

    public void Add(Lifetime lifetime, DebugEntry entry)
    {
        // An entry whose lifetime is over isn't taken in at all.
        if (lifetime.IsEnded) return;
        entries.Add(entry);
        ShowAnew();
        // The entry goes with its lifetime, and must not stay chosen or asked for after that.
        lifetime.Register(() =>
        {
            entries.Remove(entry);
            if (chosen == entry) chosen = null;
            if (first == entry) first = null;
            ShowAnew();
        });
    }

    /// <summary>
    /// A closed console paints nothing, so a change in it is no reason to paint.
    /// </summary>
    public void ShowChange() => hasChanged |= isOpen;

    public void Tell(string text)
    {
        told = text;
        ShowChange();
    }

    public void AskFirst(string name)
    {
        // Takes the first registered of that name, hidden or not. Press reads this after the
        // running action has returned.
        first = entries.Find(entry => entry.Name == name);
        Tell($"First \"{name}\": press Enter");
    }

    /// <summary>It opens as it was left, with the search selected: typing replaces it.</summary>
    public void SetOpen(bool open)
    {
        if (isOpen == open) return;
        isOpen = open;
        hasChanged = true;
        // A value that was being typed is dropped, not entered.
        edited = null;
        pressed = null;
        search.SelectAll();
        listening?.Dispose();
        var thread = Environment.CurrentManagedThreadId;
        // Listens to the log while the console is open. Entries from other threads are passed
        // over, since Tell writes its fields without a lock. While a button acts, its name is put
        // before the message.
        listening = !open ? null : Log.Listen(entry =>
        {
            if (Environment.CurrentManagedThreadId == thread && !IsTrace(entry.Message)) Tell(acting is null ? entry.Message : $"{acting.Name}: {entry.Message}");
        });
    }

    public override bool Takes(Vector2 point) => isOpen;

    public override void OnWheel(Vector2 point, float amount) => scroller.Turn(amount);

    public override void OnPointer(in Pointer pointer)
    {
        if (!isOpen) return;
        hasChanged = true;
        close.OnPointer(pointer);
        var point = pointer.Position;
        if (pointer.Phase == PointerPhase.Pressed)
        {
            // When Catch returns true, the press doesn't pick the entry under it.
            if (List.Contains(point.X, point.Y) && !scroller.Catch()) pressed = EntryAt(point);
            pressedDistance = 0;
            // Going back to the search drops a value that was being typed.
            if (SearchBox.Contains(point.X, point.Y)) edited = null;
            foreach (var group in groups)
                if (group.Chip.Contains(point.X, point.Y))
                {
                    GoTo(group.Name);
                    // GoTo arranges the groups anew, so the loop must not go on over the changed
                    // list.
                    break;
                }

            return;
        }

        // Adds up the way in both directions, so moving back to the start doesn't turn a drag into
        // a press again.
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
        // Acts when the pointer is let go over the entry on which it went down. Sliding to another
        // one or ending in another phase does nothing.
        if (entry is not null && pointer.Phase == PointerPhase.Released && EntryAt(point) == entry) Act(entry);
    }

    public override void OnKey(KeyCode key)
    {
        hasChanged = true;
        if (edited is not null)
        {
            // While a value is typed, Escape and F1 leave it as it was and the console stays open.
            // Enter closes the field if the value is taken; a refused one stays to be corrected.
            if (key is KeyCode.Escape or KeyCode.F1) edited = null;
            else if (key != KeyCode.Enter) value.Press(key);
            else if (edited.TryEnter(value.Text)) edited = null;
            return;
        }

        switch (key)
        {
            case KeyCode.F1:
            // The condition belongs to Escape alone: F1 closes with any search, while Escape first
            // empties the search and closes at the next press.
            case KeyCode.Escape when search.Text.Length == 0:
                SetOpen(false);
                break;
            case KeyCode.Escape:
                search.Set("");
                SearchAnew();
                break;
            case KeyCode.Enter:
                Arrange();
                // What is chosen may have dropped out of the list since, through a search or a
                // hidden twin. Enter presses what can be seen in the list.
                if (chosen is not null && cells.Exists(cell => cell.Entry == chosen)) Act(chosen);
                break;
            case KeyCode.Left or KeyCode.Right or KeyCode.Up or KeyCode.Down:
                Choose(key);
                break;
            default:
                if (search.Press(key)) SearchAnew();
                break;
        }
    }

    public override void OnText(char letter)
    {
        hasChanged = true;
        (edited is null ? search : value).Type(letter);
        if (edited is null) SearchAnew();
    }

    public override SKRect? Find(string text)
    {
        if (!isOpen) return null;
        Arrange();
        foreach (var cell in cells)
        {
            // Goes by the full name, also for a choice that shows just a part of it. Headings have
            // no entry and are passed over.
            if (cell.Entry?.Name != text) continue;
            BringIntoView(cell);
            // Asked for after the scrolling, which may have moved the cell.
            return PlaceOf(cell);
        }

        return null;
    }

    /// <summary>Commands and saves are noted at each press, and don't say what it has brought.</summary>
    static bool IsTrace(string message) => message.EndsWith(" }", StringComparison.Ordinal) || message.StartsWith("Save UserData", StringComparison.Ordinal);

    void Act(DebugEntry entry)
    {
        (edited, chosen) = (null, entry);
        switch (entry)
        {
            case DebugButton button:
                Press(button);
                break;
            // A flag is flipped at once, through TryEnter like a typed value, so it can be refused
            // as well. This case has to stand before the one for other variables.
            case DebugVariable { Flag: { } flag } variable:
                variable.TryEnter(flag ? "false" : "true");
                break;
            case DebugVariable variable:
                edited = variable;
                value.Set(variable.Text);
                // The old value is selected, so typing replaces it.
                value.SelectAll();
                break;
        }
    }

    /// <summary>Many buttons do nothing but write into the log, so it is all written meanwhile.</summary>
    void Press(DebugButton button)
    {
        // Said before the action runs, so that whatever it logs or tells takes its place. It stays
        // if the action is silent.
        Tell($"Done: {button.Name}");
        acting = button;
        search.SelectAll(); // what is typed now looks for something else
        // If B asks for A, B is kept in afterwards and A is chosen. Pressing A then finds that it
        // is first, so next is B and the press goes on to it. Any other button is its own next.
        var (next, goesOn) = (button == first ? afterwards : button, button == first);
        // Emptied before the action, so what stands here afterwards was asked for by this action.
        first = null;
        var level = Log.Level;
        // Goes down to Information if the log is set to say less; a log that says more is left
        // alone. The old level comes back even if the action throws.
        if (level > LogLevel.Information) Log.Level = LogLevel.Information;
        try
        {
            button.Action();
        }
        finally
        {
            Log.Level = level;
            acting = null;
            (chosen, afterwards) = (first ?? next, next);
            ShowAnew();
        }

        // Goes on with the button that was wanted, unless the one just pressed has asked for
        // another. It stands after the finally block, so the inner press starts with the log level
        // and acting restored.
        if (goesOn && first is null && next is DebugButton wanted) Press(wanted);
    }

    void Update()
    {
        // The opening is looked for here in each frame, while the closing comes through OnKey.
        if (!isOpen && Input.IsPressed(KeyCode.F1)) SetOpen(true);
        else if (isOpen && scroller.Update()) hasChanged = true;
    }

    void ShowAnew()
    {
        // For changes in what the list holds or in what order. ShowChange is enough when just the
        // look of a cell is another.
        cellsAreOld = true;
        hasChanged |= isOpen;
    }

    /// <summary>The first that is found is chosen, so that Enter presses it.</summary>
    void SearchAnew()
    {
        (told, first) = ("", null);
        ShowAnew();
        // Done at once, because the scrolling and the choice below need the new cells.
        Arrange();
        scroller.JumpTo(0);
        // An empty search chooses nothing, so Enter does nothing then. If nothing was found, Find
        // returns an empty cell and its entry is null.
        chosen = search.Text.Length == 0 ? null : cells.Find(static cell => cell.Entry is not null).Entry;
    }

    void GoTo(string group)
    {
        // Headings stand in the list while there is no search. SearchAnew arranges them, which
        // gives each group the Top that is used below.
        search.Set("");
        SearchAnew();
        scroller.JumpTo(groups.Find(one => one.Name == group).Top);
    }

    void Choose(KeyCode direction)
    {
        Arrange();
        var choices = cells.FindAll(static cell => cell.Entry is not null);
        if (choices.Count == 0) return;
        var at = choices.FindIndex(cell => cell.Entry == chosen);
        // With nothing chosen yet, it begins with the first cell that starts in the visible part,
        // or with the first of all if there is none.
        if (at < 0) at = choices.FindIndex(cell => PlaceOf(cell).Top >= List.Top);
        else at = direction switch
        {
            KeyCode.Left => Math.Max(at - 1, 0),
            KeyCode.Right => Math.Min(at + 1, choices.Count - 1),
            _ => NextRow(choices, at, direction == KeyCode.Down),
        };
        // Left and Right follow the order of the cells, so they pass from one row to the next and
        // stop at both ends.
        var next = choices[Math.Max(at, 0)];
        chosen = next.Entry;
        BringIntoView(next);
    }

    /// <returns>Of the nearest row the cell that is nearest.</returns>
    static int NextRow(List<Cell> choices, int at, bool isBelow)
    {
        var from = choices[at].Box;
        var (best, bestDistance) = (at, float.MaxValue);
        for (var i = 0; i < choices.Count; i++)
        {
            var box = choices[i].Box;
            if (isBelow ? box.Top <= from.Top : box.Top >= from.Top) continue;
            // The height counts a hundredfold, so the nearest row wins before the nearest column.
            // A cell 96 below and 400 aside has 10000, one straight below but two rows away 19200.
            // Without a row on that side the old place is returned.
            var distance = Math.Abs(box.Top - from.Top) * 100 + Math.Abs(box.MidX - from.MidX);
            if (distance < bestDistance) (best, bestDistance) = (i, distance);
        }

        return best;
    }

    void BringIntoView(Cell cell)
    {
        var place = PlaceOf(cell);
        if (place.Top >= List.Top && place.Bottom <= List.Bottom) return;
        // A cell that isn't wholly visible is brought with its top to the middle of the list, so
        // that its neighbours on both sides can be seen.
        scroller.JumpTo(cell.Box.Top - List.Height / 2);
        hasChanged = true;
    }

    void Arrange()
    {
        // Cheap to call before each use: the cells are kept until ShowAnew is called or the width
        // changes.
        if (!cellsAreOld && arrangedWidth == Width) return;
        (cellsAreOld, arrangedWidth) = (false, Width);
        cells.Clear();
        var shown = new HashSet<(string?, string)>();
        // Add refuses a key it has already, so the first registered entry wins. Variables share
        // the key null in place of their group and are shown once in the whole console, buttons
        // once in each group. ToList matters, as a second pass would find every name taken. Groups
        // of equal rank keep the order in which they first appear.
        var ordered = entries.Where(entry => !entry.Place.IsHidden && shown.Add((entry is DebugVariable ? null : entry.Place.Group ?? "", entry.Name)))
            .GroupBy(static entry => entry.Place.Group ?? "").OrderBy(static group => RankOf(group.Key)).ToList();
        // Has to come before List is used, since its top depends on the chips. They stay visible
        // during a search too.
        ArrangeChips(ordered.ConvertAll(static group => group.Key));

        (x, y) = (0, 0);
        if (search.Text.Trim().Length > 0) ArrangeFound(DebugConsoleSearch.Find(ordered.SelectMany(static group => group), search.Text.ToString()));
        else
            foreach (var group in ordered) ArrangeGroup(group.Key, [.. group]);
        // Closes the last row, so that y is the height of the whole list.
        EndRow();
        // The list can be scrolled by what doesn't fit into its visible part. The number is
        // negative if there is room to spare.
        scroller.SetRange(y - List.Height);
    }

    void ArrangeFound(IEnumerable<DebugEntry> found)
    {
        // The button that was asked for comes first even if the search doesn't match it, since
        // Enter presses nothing that isn't in the list.
        if (first is not null) found = found.Where(entry => entry != first).Prepend(first);
        foreach (var entry in found) Put(entry, entry is DebugVariable ? VariableWidth : ButtonWidth);
        if (cells.Count == 0) cells.Add(new Cell(null, "Nothing found", SKRect.Create(0, 0, Width, HeadingHeight - Gap), IsHeading: true));
    }

    static int RankOf(string group)
    {
        for (var i = 0; i < DebugConsole.Groups.Count; i++)
            if (DebugConsole.Groups[i] == group) return i;
        // Groups that aren't named in the order come after those that are.
        return int.MaxValue;
    }

    void ArrangeChips(List<string> names)
    {
        groups.Clear();
        // Entries without a group get no chip, and so no heading in ArrangeGroup.
        names.Remove("");
        var columns = Columns(ChipWidth);
        // The gap is added once because the last chip needs none after it. A width of 1000 gives
        // (int)(1012 / 195) = 5 columns of 202.4, each with a chip of 190.4.
        var width = (Width + Gap) / columns;
        foreach (var (i, name) in names.Index())
            groups.Add((name, SKRect.Create(Margin + i % columns * width, SearchBox.Bottom + Gap + i / columns * (ChipHeight + Gap), width - Gap, ChipHeight), 0));
    }

    /// <summary>Variables, buttons, and families, each in a row of its own.</summary>
    void ArrangeGroup(string name, List<DebugEntry> members)
    {
        EndRow();
        // The index is -1 for entries without a group. They are laid out without a heading.
        if (groups.FindIndex(group => group.Name == name) is var index and >= 0)
        {
            groups[index] = groups[index] with { Top = y };
            cells.Add(new Cell(null, name, SKRect.Create(0, y, Width, HeadingHeight - Gap), IsHeading: true));
            y += HeadingHeight;
        }

        foreach (var variable in members.OfType<DebugVariable>()) Put(variable, VariableWidth);
        EndRow();
        foreach (var button in members.OfType<DebugButton>())
            if (button.Place.Family is null) Put(button, ButtonWidth);
        foreach (var family in members.Where(static member => member.Place.Family is not null).GroupBy(static member => member.Place.Family!)) PutFamily(family.Key, family);
    }

    void Put(DebugEntry entry, float leastWidth)
    {
        var width = (Width + Gap) / Columns(leastWidth);
        // The 1 allows for rounding, so that the last cell of a full row isn't pushed into the
        // next.
        if (x + width > Width + Gap + 1) EndRow();
        cells.Add(new Cell(entry, entry.Name, SKRect.Create(x, y, width - Gap, RowHeight - Gap)));
        x += width;
    }

    void PutFamily(string family, IEnumerable<DebugEntry> members)
    {
        EndRow();
        var label = (Width + Gap) / Columns(ButtonWidth);
        // The name takes one button's width and the choices share the rest. With a width of 1000
        // there are 3 columns of 337.3, so 6 * 2 / 2 = 6 choices of 112.4 stand beside the name.
        var width = (Width + Gap - label) / (Choices * (Columns(ButtonWidth) - 1) / 2);
        cells.Add(new Cell(null, family.Replace("{0}", "…", StringComparison.Ordinal), SKRect.Create(0, y, label - Gap, RowHeight - Gap)));
        x = label;
        // How much to leave off at both ends of a member's name. For "Give {0} coins" it is 5 and
        // 6, so "Give 100 coins" shows "100". The family has to hold "{0}", and its members' names
        // must begin and end as it does.
        var (before, after) = (family.IndexOf("{0}", StringComparison.Ordinal), family.Length - family.IndexOf("{0}", StringComparison.Ordinal) - 3);
        foreach (var member in members)
        {
            if (x + width > Width + Gap + 1)
            {
                EndRow();
                // Further rows begin under the first choice, not under the family's name.
                x = label;
            }

            cells.Add(new Cell(member, member.Name[before..^after], SKRect.Create(x, y, width - Gap, RowHeight - Gap), IsChoice: true));
            x += width;
        }

        EndRow();
    }

    void EndRow()
    {
        // An empty row takes no height, so this may be called twice in a row without leaving a
        // hole.
        if (x > 0) y += RowHeight;
        x = 0;
    }

    /// <summary>
    /// At least one, even if the screen is narrower than a cell.
    /// </summary>
    static int Columns(float leastWidth) => Math.Max(1, (int)((Width + Gap) / leastWidth));

    SKRect PlaceOf(Cell cell)
    {
        var place = cell.Box;
        // Moves a copy, as SKRect is a struct. The cell keeps its place in the list.
        place.Offset(List.Left, List.Top - scroller.Offset);
        return place;
    }

    DebugEntry? EntryAt(Vector2 point)
    {
        Arrange();
        foreach (var cell in cells)
            if (PlaceOf(cell).Contains(point.X, point.Y))
                return cell.Entry;
        // Gaps, headings and names of families have no entry to press.
        return null;
    }

    public override void Paint(Painter painter)
    {
        // Cleared for a closed console too, since closing had set it.
        hasChanged = false;
        if (!isOpen) return;

        Arrange();
        var size = ScreenLayers.Size;
        painter.Box(new SKRect(0, 0, size.X, size.Y), InterfaceColors.Panel.WithAlpha(0.94f));
        PaintSearch(painter);
        // Set at each painting, because it depends on the size of the screen. The button's
        // OnPointer comes after that.
        close.Box = SKRect.Create(size.X - Margin - 96, 28, 96, 96);
        close.Paint(painter);
        foreach (var group in groups) painter.Text(group.Name, painter.Panel(group.Chip, rowLook), chipLook);
        painter.Text(told, new SKRect(Margin, size.Y - FootHeight, size.X - Margin, size.Y - Gap), variableLook);

        // Holds until the method ends, so what belongs outside the list has to be painted before
        // it.
        using var clip = painter.Clip(List);
        foreach (var cell in cells)
        {
            var place = PlaceOf(cell);
            if (place.Bottom < List.Top || place.Top > List.Bottom) continue;
            PaintCell(painter, cell, place);
            if (cell.Entry is not null && cell.Entry == chosen) painter.Frame(place, InterfaceColors.Coin, 6, 26);
        }
    }

    void PaintCell(Painter painter, Cell cell, SKRect place)
    {
        switch (cell.Entry)
        {
            case null:
                painter.Text(cell.Text, place, cell.IsHeading ? headingLook : variableLook);
                break;
            case DebugVariable variable:
                PaintVariable(painter, variable, place);
                break;
            // What is neither null nor a variable is a button, so this case must stay behind the
            // other two.
            case var button:
                var inside = painter.Panel(place, buttonLook, pressed == button ? 1 : 0);
                inside.Inflate(-10, 0);
                // A choice is too narrow for a second name. Otherwise that name takes the foot of
                // the button and the first moves up.
                if (button.Place.AlsoKnownAs is { } other && !cell.IsChoice)
                {
                    painter.Text(other, inside with { Top = inside.Bottom - 28 }, otherNameLook);
                    inside.Bottom -= 24;
                }

                painter.Text(cell.Text, inside, nameLook);
                break;
        }
    }

    void PaintSearch(Painter painter)
    {
        var field = painter.Panel(SearchBox, PanelLook.Groove);
        field.Inflate(-36, 0);
        if (search.Text.Length == 0) painter.Text("Search", field, hintLook);
        search.Paint(painter, field, isActive: edited is null);
    }

    void PaintVariable(Painter painter, DebugVariable variable, SKRect place)
    {
        var inside = painter.Panel(place, rowLook);
        inside.Inflate(-20, 0);
        // A value needs more room than a switch, and the name gets what is left.
        var width = variable.Flag is null ? 150 : 110;
        painter.Text(variable.Name, inside with { Right = inside.Right - width - Gap }, variableLook);
        var box = SKRect.Create(inside.Right - width, inside.MidY - 29, width, 58);
        if (variable.Flag is { } flag)
        {
            var knob = painter.Panel(box, flag ? onLook : offLook);
            // The knob stands at the right when the flag is on.
            painter.Circle(new Vector2(flag ? knob.Right - 24 : knob.Left + 24, knob.MidY), 18, Color.White);
            return;
        }

        var field = painter.Panel(box, rowLook with { Fill = edited == variable ? InterfaceColors.Violet.Shaded(-0.4f) : InterfaceColors.Panel });
        if (edited == variable) value.Paint(painter, field, isActive: true);
        else painter.Text(variable.Text, field, valueLook);
    }

    /// <param name="Entry">What it presses. Nothing for a heading and for the name of a family.</param>
    /// <param name="Text">What stands in it.</param>
    /// <param name="Box">Its place in the list.</param>
    /// <param name="IsHeading">It is the name of a group.</param>
    /// <param name="IsChoice">It stands in the row of its family, and shows only what tells it from the others.</param>
    readonly record struct Cell(DebugEntry? Entry, string Text, SKRect Box, bool IsHeading = false, bool IsChoice = false);

    /// <summary>A line that is typed. While it is selected, typing replaces it.</summary>
    sealed class Field(TextLook look)
    {
        readonly TextEditor editor = new();
        readonly TextBlock block = new(look);
        /// <summary>
        /// The whole text is selected or nothing. There are no parts.
        /// </summary>
        bool isSelected;

        public ReadOnlySpan<char> Text => editor.Text;

        public void Set(ReadOnlySpan<char> text)
        {
            editor.Set(text);
            isSelected = false;
        }

        public void SelectAll()
        {
            // Paint draws the selection from the left edge to the caret, so the caret has to stand
            // at the end.
            editor.MoveCaret(editor.Text.Length);
            isSelected = editor.Text.Length > 0;
        }

        public void Type(char letter)
        {
            if (isSelected) Set("");
            editor.Type(letter);
        }

        /// <summary>Whether the text may have changed.</summary>
        public bool Press(KeyCode key)
        {
            if (key == KeyCode.A && Input.IsShortcutHeld) SelectAll();
            // Deleting or pasting over a selection empties the line first. That is a change even
            // if the editor then does nothing with the key, as with Backspace in an empty line, so
            // it is returned below.
            var isReplaced = isSelected && (key is KeyCode.Backspace or KeyCode.Delete || key == KeyCode.V && Input.IsShortcutHeld);
            if (isReplaced) Set("");
            // A key that the editor doesn't use leaves the selection as it is.
            if (!editor.Press(key)) return isReplaced;
            isSelected = false;
            return true;
        }

        public void Paint(Painter painter, SKRect box, bool isActive)
        {
            block.Set(editor.Text);
            var caret = block.CaretAt(editor.Caret);
            // Painted before the text so that it lies behind the letters, and not beyond the right
            // edge of the box.
            if (isActive && isSelected) painter.Box(new SKRect(box.Left, box.MidY - 26, Math.Min(caret.Left + box.Left, box.Right), box.MidY + 26), InterfaceColors.Violet, 6);
            painter.Text(block, box);
            if (isActive) painter.Box(SKRect.Create(box.Left + caret.Left, box.MidY - 24, 4, 48), InterfaceColors.Coin, 2);
        }
    }
}
