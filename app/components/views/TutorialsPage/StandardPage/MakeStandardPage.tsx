import type { PagerProps } from "../PagedTutorial/PagedTutorial.tsx";
import { StandardPage, type TutorialPicture } from "./StandardPage.tsx";

/** Creates a page with this image and this document. */
export const MakeStandardPage = (image: TutorialPicture, docName: string) => (pager: PagerProps) => (
  <StandardPage image={image} docName={docName} {...pager} />
);
