/**
 * Runs beside `pageWorld` in pages that may ask for the camera. The browser's own ways to it are gone afterwards: the other
 * world opens it once it is allowed, and leaves what it sees in an element that both know.
 *
 * @param {string} mark begins the names of the events between the two worlds
 */
export function pageCamera(mark) {
  const old = /** @type {Record<string, unknown>} */ (/** @type {unknown} */ (Navigator.prototype));
  delete old.getUserMedia;
  delete old.webkitGetUserMedia;
  if (!window.MediaDevices) {
    return; // Only pages with a certificate have it.
  }
  MediaDevices.prototype.getUserMedia = function getUserMedia(constraints) {
    return new Promise((resolve, reject) => {
      const { video = false, audio = false } = constraints ?? {};
      if (!video && !audio) {
        reject(new TypeError('At least one of audio and video must be requested'));
        return;
      }
      const refuse = (message = 'Permission denied', name = 'NotAllowedError') =>
        reject(new DOMException(message, name));
      const place = document.createElement('video');
      place.title = JSON.stringify({ video, audio });
      place.addEventListener(mark, (event) => {
        const stream = place.srcObject;
        place.srcObject = null;
        const [name, message] = JSON.parse(/** @type {CustomEvent} */ (event).detail);
        if (stream instanceof MediaStream) {
          resolve(stream);
        } else {
          refuse(message, name);
        }
      });
      if (dispatchEvent(new MouseEvent(`${mark}capture`, { relatedTarget: place, cancelable: true }))) {
        refuse(); // There are too many, or the page has written itself anew, which silences the other world.
      }
    });
  };
}
