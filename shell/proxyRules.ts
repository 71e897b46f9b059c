/**
 * The proxy that Chromium's rules name for a scheme, as a URL: one for all ("host:port") or one for each scheme
 * ("http=host:port;https=host:port"). Of several in a row the first counts. An empty text means a direct connection.
 */
export const findProxy = (rules: string, scheme: string): string => {
  const parts = rules.split(";").map((part) => part.trim());
  const ruleFor = (name: string) => parts.find((part) => part.startsWith(`${name}=`))?.slice(name.length + 1);
  const socks = ruleFor("socks");
  const chosen =
    ruleFor(scheme) ??
    (socks && !socks.includes("://") ? `socks4://${socks}` : socks) ??
    parts.find((part) => part && !part.includes("="));
  const [first = ""] = (chosen ?? "").split(",").map((place) => place.trim());
  if (!first || first.startsWith("direct://")) return "";
  // with SOCKS 5, the proxy resolves host names, like in a browser
  return first.includes("://") ? first.replace(/^socks5:/, "socks5h:") : `http://${first}`;
};
