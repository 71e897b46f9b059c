/*
 * Keeps the selected kind and the path of the export form in local state, and joins them into one
 * request when the user exports. The action and the flag of a running export come from the store
 * through the hook. Leaving the tab therefore discards the choices, while the flag does not depend
 * on this component being mounted.
 */
import { useState } from "react";
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { T } from "#app/i18n/T.tsx";
import { availableExports, type ExportKind } from "./ExportPage/availableExports.ts";
import { ExportPage } from "./ExportPage/ExportPage.tsx";
import { useExportTab } from "./useExportTab.ts";

export const ExportTabHeader = () => (
  <DescriptionHeader
    description={<T id="transactions.description.export" m="Export different types of statistics from your wallet." />}
  />
);

export const ExportTab = () => {
  const { exportingData, exportStatToCSV, intl } = useExportTab();
  const [selectedExport, onChangeSelectedExport] = useState<ExportKind>(availableExports[0]);
  const [destinationFile, setDestinationFile] = useState("");
  return (
    <ExportPage
      intl={intl}
      exportingData={exportingData}
      availableExports={availableExports}
      selectedExport={selectedExport}
      destinationFile={destinationFile}
      setDestinationFile={setDestinationFile}
      onExportCSV={() => exportStatToCSV({ calcFunction: selectedExport.calcFunction, csvFilename: destinationFile })}
      onChangeSelectedExport={onChangeSelectedExport}
    />
  );
};
