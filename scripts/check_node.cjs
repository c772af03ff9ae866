const { engines } = require('../package.json');

// Packages that are new to an old Node end in odd errors. This module runs on any, so it is loaded before them.
const oldest = engines.node.slice('>='.length);
if (process.versions.node.localeCompare(oldest, 'en', { numeric: true }) < 0) {
  console.error(
    `The app needs Node.js ${oldest} or later, and this is ${process.versions.node}: see nodejs.org.`,
  );
  process.exit(1);
}
