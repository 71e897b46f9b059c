export { ExternalLink } from "./ExternalLink.tsx";
export { type ExternalPage, useExternalPage } from "./useExternalPage.ts";
