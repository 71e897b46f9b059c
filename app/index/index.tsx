import { createRoot } from "react-dom/client";
import { version } from "../../package.json";

createRoot(document.getElementById("root") as HTMLElement).render(<h1>Quelmont {version}</h1>);
