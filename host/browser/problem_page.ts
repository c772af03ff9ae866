/** The address of a page that says why there is no app. It needs nobody to serve it. */
export function problemPage(title: string, message: string): string {
  return `data:text/html;charset=utf-8,${encodeURIComponent(`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<meta name="color-scheme" content="dark">
<title>Rivevir Ovuvor</title>
<style>
  body { display: grid; align-content: center; justify-items: center; min-height: 100vh; margin: 0; padding: 32px;
    box-sizing: border-box; text-align: center; font: 1rem/1.5 system-ui, sans-serif; color: #fff; background: #0e0e10 }
  h1 { max-width: 320px; margin: 0 0 10px; font-size: 1.25rem; line-height: 1.3 }
  p { max-width: 320px; margin: 0; color: #8b91a1; overflow-wrap: anywhere }
</style>
<h1>${escapeHtml(title)}</h1>
<p role="alert">${escapeHtml(message)}</p>`)}`;
}

function escapeHtml(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
}
