/*
 * Connects the export tab to the store and the translations, so that its component can start an
 * export and see whether one is running.
 */
import { useIntl } from "react-intl";
import { type CsvExportRequest, exportStatToCSV } from "#app/actions/StatisticsActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useExportTab = () => {
  const dispatch = useDispatch();
  return {
    exportingData: useSelector(selectors.exportingData),
    exportStatToCSV: (request: CsvExportRequest) => dispatch(exportStatToCSV(request)),
    intl: useIntl(),
  };
};
