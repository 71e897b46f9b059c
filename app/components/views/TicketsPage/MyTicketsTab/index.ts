export { MyTickets } from "./MyTickets.tsx";
