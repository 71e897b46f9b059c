type Absent = null | undefined;

/** True for the element itself too, but never for a node without a parent. */
export const isDescendant = (element: Element | Absent, node: Node | Absent): boolean => {
  for (let at = node; at?.parentNode; at = at.parentNode) {
    if (at === element) return true;
  }
  return false;
};

/** Whether a click was outside a dialog. False for a target that has been removed from the document meanwhile. */
export const eventOutsideElement = (element: Element | Absent, target: Node | Absent): boolean => {
  const page = (element?.ownerDocument ?? document).documentElement;
  return isDescendant(page, target) && !isDescendant(element, target);
};

/** The same for a component, given its ref. */
export const eventOutsideComponent = (component: { current: Element | null }, target: Node | Absent): boolean =>
  eventOutsideElement(component.current, target);

/** Whether no control has the focus, for example because the focused one was removed. */
export const isFocusLost = (): boolean => !document.activeElement || document.activeElement === document.body;
