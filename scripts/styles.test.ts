/*
 * Tries findClassErrors on made-up sources that contain one misspelt class, then runs it on the
 * project's own files, where a single mismatch fails the test.
 */
import { expect, it } from "vitest";
import { findClassErrors, readSources } from "./styles.mjs";

it("finds classes without a rule, and rules without a use", () => {
  // `.old` has to vanish with its CSS comment. `icons[kind]` may name any class, so `.up` must not
  // be reported as unused.
  const sources = {
    "app/list/List.tsx": `import styles from "./List.module.css";
      const List = () => <ul className={styles.list}><li className={styles.rwo} /></ul>;`,
    "app/list/List.module.css": "/* .old */ .list { margin: 0.5em; &:hover .row { color: red; } }",
    "app/Icon.tsx": `import icons from "#app/list/Icon.module.css";
      const Icon = ({ kind }) => <span className={icons[kind]} />;`,
    "app/list/Icon.module.css": ".up { rotate: 90deg; }",
  };
  expect(findClassErrors(sources)).toEqual([
    "app/list/List.tsx uses .rwo, which is not in app/list/List.module.css",
    "Nothing uses .row of app/list/List.module.css",
  ]);
});

it("every class that a component uses has a rule, and every rule is used", () => {
  expect(findClassErrors(readSources())).toEqual([]);
});
