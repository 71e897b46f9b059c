/*
 * Draws the export form from its props and holds no state itself: the parent owns the selected
 * kind and the path, and hears of changes through the callbacks. The texts of the selected kind
 * appear in two places, as a list with a description of each field in the information dialog, and
 * as one line of field names beside the form. Exporting is possible once a path is set and while
 * no other export is running.
 */
import type { IntlShape } from "react-intl";
import { InfoModalButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { FileBrowserFilters, PathBrowseInput, Select } from "#app/components/inputs/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import type { ExportKind } from "./availableExports.ts";
import styles from "./ExportPage.module.css";

type Props = {
  intl: IntlShape;
  exportingData: boolean;
  availableExports: readonly ExportKind[];
  /**
   * The whole object, not its `value` string, is what the select is given and what it hands back.
   */
  selectedExport: ExportKind;
  /**
   * An empty path means that none is chosen, and keeps the export button disabled.
   */
  destinationFile: string;
  setDestinationFile: (path: string) => void;
  /**
   * The result is ignored here, so a promise is fine; progress is shown through `exportingData`
   * instead.
   */
  onExportCSV: () => unknown;
  /**
   * Not called when the select reports no kind, so there is a selected kind at all times.
   */
  onChangeSelectedExport: (kind: ExportKind) => void;
};

/**
 * Made once outside the component, so each render passes the same array. The file dialog lists the
 * filters in this order, CSV first.
 */
const FILE_FILTERS = [FileBrowserFilters.csv, FileBrowserFilters.all];

/**
 * Used in the dialog and beside the form. The colon is left to the callers, since one of them
 * joins it to the names with a no-break space.
 */
const FieldsHeader = () => <T id="export.infoFieldsHeader" m="Exported Fields" />;

/**
 * Changes the first letter and keeps the rest, so "daysToVote" becomes "DaysToVote". An empty name
 * stays empty.
 */
const capitalised = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

export const ExportPage = ({
  intl: { formatMessage },
  exportingData,
  availableExports,
  selectedExport,
  destinationFile,
  setDestinationFile,
  onExportCSV,
  onChangeSelectedExport,
}: Props) => {
  const { description, fields } = selectedExport;
  return (
    <>
      <Subtitle
        title={<T id="export.subtitle" m="Export Transactions" />}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#export`}
        className={styles.isRow}
      >
        <div className={styles.contentTitleButtonsArea}>
          <InfoModalButton
            modalTitle={<T id="export.modalTitle" m="Export Transactions" />}
            modalClassName={styles.modal}
            modalContent={
              <div className={styles.modalContent}>
                <p>{formatMessage(description)}</p>
                <p>
                  <FieldsHeader />:
                </p>
                <ul>
                  {fields.map((field) => (
                    <li key={field.name}>
                      <span className={styles.exportInfoFieldName}>{field.name}:</span>{" "}
                      {formatMessage(field.description)}
                    </li>
                  ))}
                </ul>
              </div>
            }
            draggable
          />
        </div>
      </Subtitle>
      <div className={styles.exportArea}>
        <div className={styles.exportAreaLeft}>
          <div>
            <label htmlFor="exportType">
              <T id="export.select" m="Export Type" />
            </label>
            <Select
              id="exportType"
              selectWithBigFont
              value={selectedExport}
              options={availableExports}
              getOptionLabel={({ label }) => formatMessage(label)}
              onChange={(kind) => kind && onChangeSelectedExport(kind)}
            />
          </div>
          <PathBrowseInput
            id="destinationInput"
            label={<T id="export.destination.label" m="Destination" />}
            placeholder={formatMessage({
              id: "export.destination.placeholder",
              defaultMessage: "Choose destination...",
            })}
            value={destinationFile}
            type="file"
            save
            filters={FILE_FILTERS}
            onChange={setDestinationFile}
            newBiggerFontStyle
          />
        </div>
        <div className={styles.exportAreaRight}>
          <p className={styles.exportInfoDescription}>{formatMessage(description)}</p>
          <p className={styles.exportInfoFields}>
            <FieldsHeader />
            {`:\u00a0${fields.map(({ name }) => capitalised(name)).join(", ")}.`}
          </p>
        </div>
      </div>
      <div className={styles.exportAreaButton}>
        <KeyBlueButton disabled={exportingData || !destinationFile} loading={exportingData} onClick={onExportCSV}>
          <T id="export.btnExport" m="Export" />
        </KeyBlueButton>
      </div>
    </>
  );
};
