export { PrivacyForm } from "./PrivacyForm.tsx";
