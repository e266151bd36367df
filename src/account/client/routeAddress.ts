/** How a route's name and its fields become an HTTP request. */

/** Fields that the path names (`:board`) go there; the others are a POST's body or a GET's query. */
export function addressed(name: string, fields: unknown, token?: string | null) {
  const [method, pattern] = name.split(' ');
  const rest: Record<string, unknown> = { ...(fields as object | undefined) };
  const path = pattern.replace(/:(\w+)/g, (_, field: string) => {
    const value = String(rest[field]);
    delete rest[field];
    return encodeURIComponent(value);
  });
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  if (method === 'POST') return { path, method, headers, body: JSON.stringify(rest) };

  const given = Object.entries(rest).filter(([, value]) => value !== undefined);
  const query = new URLSearchParams(given.map(([field, value]) => [field, String(value)])).toString();
  return { path: query ? `${path}?${query}` : path, method, headers };
}
