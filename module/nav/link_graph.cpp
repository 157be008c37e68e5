/*
 * Loads a graph of wall links and answers from a table which way leads from one node to another.
 * Load takes over the lists of the file, notes the nodes with a connection key and lets
 * TableBuilder search from each node. The table has a cell for each ordered pair, with the next
 * node on the way and the route between the two. BuildNodePath follows these cells step by step;
 * the ways to and from a group first pick a member and then call it. Queries change nothing in the
 * graph.
 */
#include "nav/link_graph.h"

#include "nav/link_file.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <ctime>
#include <deque>
#include <map>

namespace {

constexpr LTVector kUp{0, 1, 0};

}  // namespace

/// Fills the table with a search from each node. Where searches differ, the last one counts.
class NavLinkGraph::TableBuilder {
public:
    explicit TableBuilder(NavLinkGraph& graph) : m_Graph(graph), m_Records(graph.m_Nodes.size()) {
        for (int i = 0; i < std::ssize(graph.m_Routes); ++i) {
            const NavLinkRoute& route = graph.m_Routes[static_cast<std::size_t>(i)];
            // A route without points is left out, so BuildNodePath can take the first and last
            // point of whatever route it finds.
            if (!route.points.empty()) m_Routes.emplace(std::minmax(route.from, route.to), i);  // the first one stays
        }
    }

    void Build() {
        // The size grows with the square of the nodes: 1000 of them need a million cells.
        m_Graph.m_Table.assign(m_Records.size() * m_Records.size(), {});
        for (int source = 0; source < std::ssize(m_Records); ++source) {
            Search(source);
            for (int goal = 0; goal < std::ssize(m_Records); ++goal)
                if (Record(goal).previous != -1) WriteWay(source, goal);
        }
    }

private:
    struct SearchRecord {
        float cost = 0;
        // Stays -1 for the source as well as for nodes that the search hasn't reached, so Build
        // writes no way for either.
        int previous = -1;
        // A count and not a flag, because the first neighbour that Visit collects is queued even
        // if it waits there already.
        int timesQueued = 0;
        bool isClosed = false;
    };

    SearchRecord& Record(int node) { return m_Records[static_cast<std::size_t>(node)]; }

    void Search(int source) {
        std::ranges::fill(m_Records, SearchRecord{});
        m_Queue.assign(1, source);
        Record(source).timesQueued = 1;
        while (!m_Queue.empty()) {
            const int node = m_Queue.front();
            m_Queue.pop_front();
            --Record(node).timesQueued;
            Visit(node);
            // Visit has left these in order, so the nearer ones also get their turn first.
            for (const int next : m_Next) {
                m_Queue.push_back(next);
                ++Record(next).timesQueued;
            }
            Record(node).isClosed = true;
        }
    }

    /// Collects the neighbours where the search goes on, the nearest ones first.
    void Visit(int node) {
        m_Next.clear();
        float sum = 0;  // of the costs of the whole way
        for (int i = node; i != -1; i = Record(i).previous) sum += Record(i).cost;
        for (const int neighbour : m_Graph.Node(node).neighbours) {
            SearchRecord& record = Record(neighbour);
            // Behind the node being visited lie closed ones only, and their ways no longer change.
            // That keeps the chain of previous nodes from closing into a circle, and so the loops
            // along it come to an end.
            if (record.isClosed) continue;
            const float distance = VectorDistance(m_Graph.Node(node).position, m_Graph.Node(neighbour).position);
            const float cost = Record(node).cost + distance;
            if (record.previous == -1 || cost >= sum + distance) {
                record.cost = cost;
                record.previous = node;
            }
            if (m_Next.empty())
                m_Next.push_back(neighbour);
            else if (record.timesQueued == 0)
                m_Next.insert(std::ranges::find_if(m_Next, [&](int other) { return Record(other).cost > cost; }),
                              neighbour);
        }
    }

    void WriteWay(int source, int goal) {
        // Goes back from the goal and notes the step in each node on the way. For the way 0, 3, 5
        // the cell of 3 and 5 gets 5 as its next node, then the cell of 0 and 5 gets 3.
        for (int node = goal; node != source;) {
            const int previous = Record(node).previous;
            Cell& cell = m_Graph.At(previous, goal);
            cell.next = node;
            // Belongs to the pair of the cell, previous and goal, not to the step to the next
            // node. RouteBetween finds it when it is asked for two nodes that follow each other.
            if (const auto route = m_Routes.find(std::minmax(previous, goal)); route != m_Routes.end())
                cell.route = route->second;
            node = previous;
        }
    }

    NavLinkGraph& m_Graph;
    std::map<std::pair<int, int>, int> m_Routes;  ///< by the lower and the higher node
    std::vector<SearchRecord> m_Records;
    std::deque<int> m_Queue;
    std::vector<int> m_Next;
};

void NavLinkGraph::Clear() { *this = {}; }

std::string NavLinkGraph::Load(std::span<const std::byte> bytes, unsigned slot) {
    // Comes first, so that a file with a problem leaves an empty graph and not the one before. The
    // new file is read into lists of its own, as Read may fail halfway.
    Clear();
    NavLinkFile file;
    if (std::string problem = file.Read(bytes); !problem.empty()) return problem;
    if (file.format == NavLinkFile::kManySlots) file.KeepSlot(slot);
    m_Nodes = std::move(file.nodes);
    m_Groups = std::move(file.groups);
    m_Routes = std::move(file.routes);
    m_Infos = std::move(file.infos);
    // Must follow KeepSlot, which gives new numbers and takes away keys.
    for (int i = 0; i < std::ssize(m_Nodes); ++i)
        if (Node(i).connectionKey != NavLinkFile::kNoConnection) m_KeyedNodes.push_back(i);
    // Needs the nodes and routes in place: the builder takes its sizes and its map of routes from
    // them.
    TableBuilder(*this).Build();
    return {};
}

const NavLinkNode* NavLinkGraph::GetNodeByIndex(int index) const {
    return index >= 0 && index < std::ssize(m_Nodes) ? &Node(index) : nullptr;
}

const NavLinkInfo* NavLinkGraph::FindLinkInfo(int a, int b) const {
    // A jump has a direction: one from a to b isn't found when asked for from b to a. Of several,
    // the first counts.
    const auto found =
        std::ranges::find_if(m_Infos, [&](const NavLinkInfo& info) { return info.a == a && info.b == b; });
    return found == m_Infos.end() ? nullptr : &*found;
}

const NavLinkRoute* NavLinkGraph::RouteBetween(int from, int to) const {
    const int route = At(from, to).route;
    return route == -1 ? nullptr : &m_Routes[static_cast<std::size_t>(route)];
}

bool NavLinkGraph::BuildNodePath(int from, int to, std::vector<NavLinkPoint>& path) const {
    // The numbers are checked first, since At doesn't do so; the -1 of PickGroupMember ends here
    // too. The cell of a node with itself stays empty, so equal ends also answer false. In these
    // cases the path isn't touched.
    if (!GetNodeByIndex(from) || !GetNodeByIndex(to) || At(from, to).next == -1) return false;

    /// Whether the route is stored from the other end.
    const auto isTurned = [&](const NavLinkRoute& route, int node) {
        // Judged by which end lies nearer, not by the numbers in the route. If both are equally
        // far, the stored order holds.
        const LTVector& place = Node(node).position;
        return VectorDistance(place, route.points.back().position) <
               VectorDistance(place, route.points.front().position);
    };

    path.clear();
    int next = At(from, to).next;
    const NavLinkRoute* route = RouteBetween(from, next);
    // The start stands on the wall where its first route begins; without a route it gets the
    // upward normal.
    const LTVector normal = !route                   ? kUp
                            : isTurned(*route, from) ? route->points.back().normal
                                                     : route->points.front().normal;
    path.push_back({Node(from).position, normal, from});
    // The searches that have made the table needn't agree: a way can lead in a circle.
    std::size_t steps = 0;
    for (int node = from; next != to; next = At(node, to).next) {
        // A way without a circle passes no node twice, so it can't take more steps than there are
        // nodes.
        if (next == -1 || ++steps > m_Nodes.size()) {
            path.clear();
            return false;
        }
        route = RouteBetween(node, next);
        if (!route) {
            path.push_back({Node(next).position, kUp, next});
        } else {
            const auto add = [&](const NavLinkRoute::Point& point) { path.push_back({point.position, point.normal}); };
            if (isTurned(*route, node))
                std::for_each(route->points.rbegin(), route->points.rend(), add);
            else
                std::ranges::for_each(route->points, add);
            // The last point of the route stands for the node, whose own position isn't added. The
            // points before it keep the key -1.
            path.back().key = next;
        }
        node = next;
    }
    path.push_back({Node(to).position, kUp, to});
    return true;
}

/// -1 for none.
int NavLinkGraph::PickGroupMember(int node, const LTVector& point) const {
    constexpr float kFarthest = 1e9f;
    if (!GetNodeByIndex(node)) return -1;
    const NavLinkGroup* best = nullptr;
    float bestDistance = kFarthest;
    for (const std::uint8_t tag : Node(node).tags) {
        for (const NavLinkGroup& group : m_Groups) {
            const float distance = VectorDistance(group.point, point);
            // Put as a negation so that a NaN distance is passed over too. Of groups that are
            // equally near, the first one found stays.
            if (group.tag != tag || !(distance < bestDistance)) continue;
            best = &group;
            bestDistance = distance;
        }
    }
    // If the nearest group has no members, none of those farther away takes its place.
    if (!best || best->members.empty()) return -1;
    SRand(static_cast<std::uint32_t>(std::time(nullptr)));  // all who ask in the same second go the same way
    return best->members[static_cast<std::size_t>(Rand()) % best->members.size()];
}

bool NavLinkGraph::PathToRandomGroupMember(int from, const LTVector& point, std::vector<NavLinkPoint>& path) const {
    return BuildNodePath(from, PickGroupMember(from, point), path);
}

bool NavLinkGraph::PathFromRandomGroupMember(const LTVector& point, int to, std::vector<NavLinkPoint>& path) const {
    // The member comes from the groups of the goal here, as the way ends at that node.
    return BuildNodePath(PickGroupMember(to, point), to, path);
}

bool NavLinkGraph::FindEntryExitNodes(std::uint32_t connectionKey, const LTVector& point, int& entry, int& exit) const {
    entry = exit = -1;
    int found = 0;
    for (const int index : m_KeyedNodes) {
        const NavLinkNode& node = Node(index);
        if (node.connectionKey != connectionKey) continue;
        // The first node with the key is judged by its radius, and the second gets the part that
        // is left. If nodes 4 and 9 carry the key and the point lies outside the radius of 4, then
        // 4 is the exit and 9 the entry, wherever 9 lies. With one node alone the answer is false,
        // though one of the two numbers is set.
        if (++found == 1) {
            (VectorDistance(node.position, point) > node.radius ? exit : entry) = index;
        } else {
            (exit == -1 ? exit : entry) = index;
            break;
        }
    }
    return entry != -1 && exit != -1;
}
