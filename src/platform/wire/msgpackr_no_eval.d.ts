/** The build of msgpackr that compiles no code while it runs: the page's content policy forbids that. */
declare module 'msgpackr/index-no-eval' {
  export * from 'msgpackr';
}
