export { type DetailsRow, DetailsTable } from "./DetailsTable.tsx";
