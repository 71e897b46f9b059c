/** The layout components of all start screens. */
export { BackButton } from "./BackButton/BackButton.tsx";
export { BackButtonArea } from "./BackButtonArea/BackButtonArea.tsx";
export { ButtonsBar } from "./ButtonsBar/ButtonsBar.tsx";
export { Content } from "./Content/Content.tsx";
export { ContentContainer } from "./ContentContainer/ContentContainer.tsx";
export { FormContainer } from "./FormContainer/FormContainer.tsx";
export { Input } from "./Input/Input.tsx";
export { Label } from "./Label/Label.tsx";
export { LoaderBarContainer, type LoaderBarContainerProps } from "./LoaderBarContainer/LoaderBarContainer.tsx";
export { Row } from "./Row/Row.tsx";
export { SubTitle } from "./SubTitle/SubTitle.tsx";
export { Title } from "./Title/Title.tsx";
