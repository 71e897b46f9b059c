/** The named formats that message texts refer to, as in "{value, number, precise-percent}". */
export const defaultFormats = {
  number: {
    "two-decimals": { minimumFractionDigits: 2 },
    "precise-percent": { style: "percent", minimumFractionDigits: 4 },
  },
  date: {
    "day-short-month": { day: "numeric", month: "short" },
    "short-month": { month: "short" },
    "short-month-24hour": {
      day: "2-digit",
      month: "short",
      year: "numeric",
      hour: "numeric",
      minute: "numeric",
      hour12: false,
      formatMatcher: "best fit",
    },
  },
} as const;
