export { AgendaDetailsPage } from "./AgendaDetailsPage.tsx";
