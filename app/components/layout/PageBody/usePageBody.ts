/*
 * Publishes the ref of the page's top element to the store on mount, and hands out the scroll
 * handler that the store currently holds.
 */
import { useRef } from "react";
import { setPageBodyRef } from "#app/actions/application/pageFrame.ts";
import { useMountEffect } from "#app/hooks/useMountEffect.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const usePageBody = () => {
  const dispatch = useDispatch();
  const pageBodyTopRef = useRef<HTMLDivElement>(null);
  useMountEffect(() => {
    dispatch(setPageBodyRef(pageBodyTopRef));
  });
  return { pageBodyScrollHandler: useSelector(selectors.pageBodyScrollHandler), pageBodyTopRef };
};
