export { TrezorPageAccordion } from "./TrezorPageAccordion/TrezorPageAccordion.tsx";
export { TrezorPageContent } from "./TrezorPageContent.tsx";
export { TrezorPageSection } from "./TrezorPageSection/TrezorPageSection.tsx";
