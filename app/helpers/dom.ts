type Absent = null | undefined;

/** True for the element itself too, but never for a node that hangs nowhere. */
export const isDescendant = (element: Element | Absent, node: Node | Absent): boolean => {
  for (let at = node; at?.parentNode; at = at.parentNode) {
    if (at === element) return true;
  }
  return false;
};

/** Tells a click beside a dialog from one on it. A target that has left the page meanwhile is neither. */
export const eventOutsideElement = (element: Element | Absent, target: Node | Absent): boolean => {
  const page = (element?.ownerDocument ?? document).documentElement;
  return isDescendant(page, target) && !isDescendant(element, target);
};

/** The same for what a component has rendered, given the reference that it set. */
export const eventOutsideComponent = (component: { current: Element | null }, target: Node | Absent): boolean =>
  eventOutsideElement(component.current, target);

/** No control has the focus: what had it is gone, or nothing had it yet. */
export const isFocusLost = (): boolean => !document.activeElement || document.activeElement === document.body;
