/**
 * Fetches what a page takes from elsewhere, such as a picture, without anyone's cookies. The browser
 * itself follows a redirect, and so asks here once more.
 */
export async function fetchOutside(request: Request): Promise<Response> {
  if (!request.url.startsWith("https:")) throw new Error("Pages reach only secure addresses.");
  const headers = new Headers(request.headers);
  headers.delete("cookie");
  return fetch(request, { headers, redirect: "manual" });
}
