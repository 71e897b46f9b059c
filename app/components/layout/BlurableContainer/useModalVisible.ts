/*
 * Reads from the store whether a dialog is currently open.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useModalVisible = () => ({ modalVisible: useSelector(selectors.modalVisible) });
