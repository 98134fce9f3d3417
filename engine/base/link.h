#pragma once
// A place in a list that the object itself carries, and leaves when it goes.

namespace engine {

class Link {
public:
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { unlink(); }

    bool linked() const { return next_ != this; }
    void unlink() {
        previous_->next_ = next_;
        next_->previous_ = previous_;
        previous_ = next_ = this;
    }

private:
    template <class>
    friend class LinkList;
    Link* previous_ = this;
    Link* next_ = this;
};

// T derives from Link. The list owns nothing.
template <class T>
class LinkList {
public:
    bool empty() const { return !head_.linked(); }
    T& front() { return static_cast<T&>(*head_.next_); }

    void push_back(T& item) {
        Link& link = item;
        link.unlink();
        link.previous_ = head_.previous_;
        link.next_ = &head_;
        head_.previous_->next_ = &link;
        head_.previous_ = &link;
    }

    // Moves everything of another list to the end of this one.
    void take(LinkList& other) {
        while (!other.empty()) push_back(other.front());
    }

    // Calls visit(item) for each; the visited item may leave the list.
    template <class Visit>
    void each(Visit visit) {
        for (Link* at = head_.next_; at != &head_;) {
            Link* next = at->next_;
            visit(static_cast<T&>(*at));
            at = next;
        }
    }

private:
    Link head_;
};

}  // namespace engine
