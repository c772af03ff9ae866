// Host names are looked up in threads, and Node starts with so few that a network whose name server is silent holds up
// every new connection for minutes. Only a module of this older kind runs before Node has made them.
process.env.UV_THREADPOOL_SIZE = process.env.UV_THREADPOOL_SIZE || '64';
require('./check_node.cjs');
import('./start.mjs');
