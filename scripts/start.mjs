import './build.mjs';

await import(new URL('../dist/host/main.js', import.meta.url).href);
