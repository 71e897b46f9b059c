/** The questions of the first run, one screen after the other. Each choice is stored before its step counts as done. */
import { wallet } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { STANDARD_EXTERNAL_REQUESTS } from "#app/constants/quelmont.ts";
import type { Locale } from "#app/i18n/locales/index.ts";
import type { VisitedTutorialTabs } from "#app/reducers/daemon.ts";
import { type Action, type Command, goBack, ofApplication, push, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { storeChoice } from "../core/storeChoice.ts";
import { saveSettings, updateStateSettingsChanged } from "./savedSettings.ts";

const showing = (path: string) => (): Step => (dispatch) => {
  dispatch(push(path));
};

export const showLanguage = showing("/getstarted/language");
export const showPrivacy = showing("/getstarted/privacy");
export const showSpvChoice = showing("/getstarted/spvchoice");
export const showTutorial = showing("/getstarted/tutorial");
export const showGetStarted = showing("/getstarted/initial");

/** Stores an answer and continues. If it can't be stored, the question stays. */
const answer =
  (values: Partial<keys.GlobalConfig>, ...next: Action[]): Step =>
  (dispatch) => {
    const isStored = dispatch(storeChoice(() => wallet.getGlobalCfg().setAll(values)));
    if (isStored) for (const action of next) dispatch(action);
  };

export const selectLanguage = ({ language }: Pick<Locale, "language">): Step =>
  answer(
    { [keys.LOCALE]: language, [keys.SET_LANGUAGE]: false },
    { type: "SELECT_LANGUAGE", language },
    push("/getstarted"),
  );

export const finishPrivacy = (): Step => answer({ [keys.SHOW_PRIVACY]: false }, { type: "FINISH_PRIVACY" }, goBack());

const choosingPrivacy = (allowed: readonly string[]) => (): Command =>
  ofApplication(async (dispatch, getState) => {
    dispatch(updateStateSettingsChanged({ allowedExternalRequests: [...allowed] }));
    if (await dispatch(saveSettings(getState().settings.tempSettings))) dispatch(finishPrivacy());
  });

export const setupStandardPrivacy = choosingPrivacy(STANDARD_EXTERNAL_REQUESTS);
export const setupDisabledPrivacy = choosingPrivacy([]);

/** Stores the chosen mode without a restart: on the first start, nothing runs yet that would need one. */
export const toggleSpv = (spvMode: boolean): Command =>
  ofApplication(async (dispatch, getState) => {
    dispatch(updateStateSettingsChanged({ spvMode }, true));
    if (!(await dispatch(saveSettings(getState().settings.tempSettings)))) return;
    dispatch(answer({ [keys.SHOW_SPV_CHOICE]: false }, { type: "FINISH_SPVCHOICE" }, goBack()));
  });

export const finishTutorial = (): Step =>
  answer({ [keys.SHOW_TUTORIAL]: false }, { type: "FINISH_TUTORIAL" }, push("/getstarted"));

export const setVisitedTutorialTabs =
  (visitedTabs: VisitedTutorialTabs): Step =>
  (dispatch) => {
    dispatch({ type: "SET_VISITED_TUTORIAL_TABS", visitedTabs });
    // a full disk must not keep the user from the next slide
    const write = async () => wallet.getGlobalCfg().set(keys.VISITED_TUTORIAL_TABS, visitedTabs);
    runInBackground(write());
  };
