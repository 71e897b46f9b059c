import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useWallet = () => ({ expandSideBar: useSelector(selectors.expandSideBar) });
