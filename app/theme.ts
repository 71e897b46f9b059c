/** Spring parameters for the interface animations. */
const styles = {
  space: [],
  springs: {
    sideBar: { stiffness: 150, damping: 20 },
    tab: { stiffness: 150, damping: 20 },
    page: { stiffness: 150, damping: 15 },
    testing: { stiffness: 40, damping: 26 },
  },
};

export type SpringPreset = { stiffness: number; damping: number };

const lookUp = (path: string): unknown =>
  path.split(".").reduce<unknown>((found, name) => (found as Record<string, unknown> | undefined)?.[name], styles);

/** Returns the value at a dotted path, such as `springs.tab`, or undefined. */
export const getStyles = Object.assign(lookUp, styles);
