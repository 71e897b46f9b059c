/** Sizes in pixels; the small ones are for narrow windows, where the side bar is at the bottom. */
export const homeChartSize = { width: 450, height: 250 };
export const homeChartSizeSmall = { width: 390, height: 250 };
export const myTicketsChartSize = { width: 400, height: 250 };
export const myTicketsChartSizeSmall = { width: 350, height: 250 };

/** The properties that give a chart its size, or less in a window that is narrower. */
export const atMost = (size: { width: number; height: number }) => ({
  responsive: true,
  style: { ...size, maxWidth: "100%" },
});

export const BAR_WIDTH = 8;

/** Colours of bars whose sum is shown beside the chart, marked with a dot of the same colour. */
export const summedFills = {
  available: "#2971ff",
  locked: "#0c1e3e",
  sent: "#fd704a",
  received: "#41bf53",
  active: "#2971ff",
  voted: "#2ed7a2",
};

/** A border for bars that are as dark as the dark theme's background. */
export const edgeOfDark = "light-dark(transparent, var(--grey-6))";

export const xAxisStyle = { fontFamily: "Source Sans Pro", fontSize: 10, fontWeight: 600, fill: "var(--grey-6)" };
export const yAxisStyle = xAxisStyle;
export const padding = { bottom: 16 };
/** The background of the hovered day. */
export const hoverFill = { fill: "var(--chart-cursor-color)", stroke: "none" };
/** The background of the hovered day in a line chart. */
export const hoverLine = { stroke: "var(--chart-axis-stroke)" };

type Corners = [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number];

export const radiusFull: Corners = [10, 10, 10, 10];
export const radiusTop: Corners = [10, 10, 0, 0];
export const radiusMiddle: Corners = [0, 0, 0, 0];
export const radiusBottom: Corners = [0, 0, 10, 10];
