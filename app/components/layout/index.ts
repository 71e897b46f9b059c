/** The layout components of all screens. */
export { BlurableContainer } from "./BlurableContainer/BlurableContainer.tsx";
export { DefaultThemesWithCustomTabsProvider } from "./DefaultThemesWithCustomTabsProvider/DefaultThemesWithCustomTabsProvider.tsx";
export { DescriptionHeader } from "./DescriptionHeader/DescriptionHeader.tsx";
export { PageBody } from "./PageBody/PageBody.tsx";
export { StandaloneHeader } from "./StandaloneHeader/StandaloneHeader.tsx";
export { StandalonePage } from "./StandalonePage/StandalonePage.tsx";
export { StandalonePageBody } from "./StandalonePageBody/StandalonePageBody.tsx";
export { type PageTab, TabbedPage } from "./TabbedPage/TabbedPage.tsx";
export { TitleHeader } from "./TitleHeader/TitleHeader.tsx";
