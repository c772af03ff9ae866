import './build.mjs';

await import('../dist/host/main.js');
