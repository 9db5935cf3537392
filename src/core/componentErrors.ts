import { RequestError } from './request'

/** Vue's error handler. A build would only log the error; as an error of the page, the browser tests fail on it. */
export function reportComponentError(error: unknown) {
  // The user has been told of a refused request.
  if (!(error instanceof RequestError)) reportError(error)
}
