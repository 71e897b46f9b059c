export { MyVSPTickets } from "./MyVSPTickets.tsx";
