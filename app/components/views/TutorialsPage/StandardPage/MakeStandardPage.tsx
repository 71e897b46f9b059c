import type { PagerProps } from "../PagedTutorial/PagedTutorial.tsx";
import { StandardPage, type TutorialPicture } from "./StandardPage.tsx";

/** A page with this picture and this document. */
export const MakeStandardPage = (image: TutorialPicture, docName: string) => (pager: PagerProps) => (
  <StandardPage image={image} docName={docName} {...pager} />
);
