/** The layout components of the creation screens. */
export { ButtonsBar } from "./ButtonsBar/ButtonsBar.tsx";
export { Container } from "./Container/Container.tsx";
export { Section } from "./Section/Section.tsx";
export { SeedArea } from "./SeedArea/SeedArea.tsx";
export { SeedError } from "./SeedError/SeedError.tsx";
export type { SeedFormProps } from "./SeedFormProps.ts";
export { SeedWord, type ShownSeedWord } from "./SeedWord/SeedWord.tsx";
export { TitleWrapper } from "./TitleWrapper/TitleWrapper.tsx";
