/*
 * Shows a button that opens a list of choices, with optional content below them. A choice or
 * Escape moves the focus to the menu's button before closing; a click outside or on that button
 * closes without moving it. Every way of closing except a choice also calls `unmountMenu`. The
 * keyboard handler reads the buttons from the page on each key, so it includes those that the
 * children render.
 */
import { type ReactNode, useCallback, useRef, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import { useClickOutside } from "#app/hooks/index.ts";
import { InvisibleButton } from "../InvisibleButton/InvisibleButton.tsx";
import styles from "./EyeFilterMenu.module.css";

export type FilterOption<Value = unknown> = { key: string | number | null; value: Value; label: ReactNode };

export type EyeFilterMenuProps<Value> = {
  options: readonly FilterOption<Value>[];
  /** One key, or several for a multiple choice. */
  selected?: FilterOption["key"] | readonly FilterOption["key"][];
  onChange?: (choice: Pick<FilterOption<Value>, "value" | "key">) => void;
  /** The eye icon is for filters; this one is for the sort order. */
  type?: "sortBy";
  /** Called when the menu is closed without a choice. */
  unmountMenu?: () => void;
  /** Rendered below the choices. */
  children?: ReactNode;
};

export const EyeFilterMenu = <Value,>(props: EyeFilterMenuProps<Value>) => {
  const { options, selected, onChange, type, unmountMenu, children } = props;
  const [isOpen, setOpen] = useState(false);
  const menu = useRef<HTMLDivElement>(null);
  const leave = useCallback(() => {
    setOpen(false);
    unmountMenu?.();
  }, [unmountMenu]);
  useClickOutside(menu, leave);
  // In document order, so the menu's own button is at index 0 and the choices follow.
  const buttons = () => Array.from(menu.current?.querySelectorAll("button") ?? []);
  const close = () => {
    // the focused element is about to be removed
    buttons()[0]?.focus();
    setOpen(false);
  };
  // The comparison is strict: without `selected`, no choice is marked, not even one whose key is
  // null.
  const isSelected = (key: FilterOption["key"]) =>
    Array.isArray(selected) ? selected.includes(key) : selected === key;
  const look = type && styles[type];

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only handles keys that close the menu or move the focus
    <div
      ref={menu}
      className={classNames(styles.menu, isOpen && styles.open)}
      onKeyDown={(event) => {
        if (!isOpen) return;
        // This is -1 when the key comes from something other than a button, such as a number field
        // among the children. The arrow keys then keep their usual effect there.
        const at = buttons().indexOf(event.target as HTMLButtonElement);
        const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
        if (event.key === "Escape") {
          close();
          unmountMenu?.();
        } else if (step && at >= 0) {
          // Wraps at both ends. With three buttons, up from the first gives -1, which `at` counts
          // from the end, and down from the last gives 3 % 3 = 0.
          buttons()
            .at((at + step) % buttons().length)
            ?.focus();
        } else return;
        // Reached only for a handled key, so that an arrow key doesn't also scroll the page.
        event.preventDefault();
      }}
    >
      <InvisibleButton
        className={styles.menuButton}
        ariaLabel="EyeFilterMenu"
        onClick={() => (isOpen ? leave() : setOpen(true))}
      >
        <span className={classNames(styles.buttonIcon, look)} />
      </InvisibleButton>
      {isOpen && (
        <div className={classNames(styles.menuItems, look)}>
          <span className={styles.arrowUp} />
          {options.map(({ key, value, label }) => (
            <button
              type="button"
              key={key}
              aria-pressed={isSelected(key)}
              className={classNames(styles.contextMenuItem, isSelected(key) && styles.selected)}
              onClick={() => {
                onChange?.({ value, key });
                close();
              }}
            >
              {label}
            </button>
          ))}
          {children}
        </div>
      )}
    </div>
  );
};
